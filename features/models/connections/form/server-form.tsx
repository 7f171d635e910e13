import { StyleSheet, View } from "react-native";
import {
  isOllamaCloudBaseUrl,
  OPENAI_COMPATIBLE_BASE_URL_HINT,
} from "#contract/models/compatible-servers.ts";
import { MODEL_SERVER_EXAMPLE } from "#i18n/field-examples.ts";
import { useI18n } from "#i18n/t.ts";
import { compatibleConnectionReady } from "#shared/models/connection-form.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { SettingsFooter } from "#ui/settings/settings-group.tsx";
import type { SectionProps } from "../editor/connection-editor.ts";
import type { ConnectionView } from "../editor/connection-state.ts";
import { Block, Disclosure, ExactField, SecretField } from "./connection-fields.tsx";
import { ConnectionStatus, FeedbackLine } from "./connection-status.tsx";
import { ServerAdvanced } from "./server-advanced.tsx";
import { ServerModels } from "./server-models.tsx";

/** The form for a compatible server, which the person names by its address. */
export function ServerForm(props: SectionProps) {
  const { t } = useI18n();
  const { selected } = props.view;
  return (
    <>
      <ServerAddress {...props} />
      <ServerModels {...props} />
      <Block>
        <Disclosure title={t("Advanced")}>
          <ServerAdvanced {...props} />
        </Disclosure>
        {selected.auth === "oauth" ? null : <ServerKey {...props} />}
      </Block>
      <ConnectionStatus {...props} />
    </>
  );
}

function ServerAddress({ view: { form, probe, feedback, isBusy }, editor }: SectionProps) {
  const { t } = useI18n();
  const canFind = !isBusy && !probe.probing && form.baseUrl.trim() !== "";
  const find = () => void (canFind && editor.probeServerModels());
  return (
    <Block>
      <ExactField
        title={t("Server URL")}
        label={t("OpenAI-compatible server URL")}
        placeholder={t(MODEL_SERVER_EXAMPLE)}
        inputMode="url"
        value={form.baseUrl}
        onChangeText={editor.setBaseUrl}
        onSubmitEditing={find}
        editable={!isBusy}
      />
      <NativeActionButton
        label={probe.probing ? t("Finding…") : t("Find models")}
        prominence="secondary"
        fill
        disabled={!canFind}
        isGuarded
        onPress={find}
      />
      {isOllamaCloudBaseUrl(form.baseUrl) ? null : (
        <Disclosure title={t("Setup help")}>
          <SettingsFooter>{t(OPENAI_COMPATIBLE_BASE_URL_HINT)}</SettingsFooter>
        </Disclosure>
      )}
      <FeedbackLine feedback={feedback} section="probe" />
    </Block>
  );
}

const canSave = ({ form, credential, isBusy }: ConnectionView) =>
  !isBusy && compatibleConnectionReady({ ...form, credential });

/** Stays in sight with what has become of it, since a server may list hundreds of models. */
export function ServerSaveBar({ view, editor }: SectionProps) {
  const { t } = useI18n();
  return (
    <View style={styles.bar}>
      <FeedbackLine feedback={view.feedback} section="connection" />
      {view.selected.auth === "oauth" ? null : (
        <NativeActionButton
          label={view.busy === "connect" ? t("Saving…") : t("Save")}
          disabled={!canSave(view)}
          isGuarded
          onPress={() => void editor.connectKey()}
        />
      )}
    </View>
  );
}

function ServerKey({ view, editor }: SectionProps) {
  const { t } = useI18n();
  const { form, credential, isBusy } = view;
  const save = () => void (canSave(view) && editor.connectKey());
  const field = {
    label: t("API key"),
    value: form.apiKey,
    onChangeText: (apiKey: string) => editor.edit({ apiKey }),
    onSubmitEditing: save,
    editable: !isBusy,
  };
  return isOllamaCloudBaseUrl(form.baseUrl) ? (
    <SecretField {...field} title={t("API key")} placeholder={t("Ollama API key")} />
  ) : (
    <Disclosure title={t("API key")}>
      <SecretField
        {...field}
        placeholder={credential?.hasKey ? t("Paste a replacement key") : t("Optional")}
      />
    </Disclosure>
  );
}

const styles = StyleSheet.create({ bar: { gap: 8 } });
