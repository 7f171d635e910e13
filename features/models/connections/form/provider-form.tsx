/*
 * Lays out the ways to connect a catalogue provider: the server's own credentials, a sign-in or an
 * API key, with the token limit below once a connection exists. Typed text goes through
 * `editor.edit` into the store and comes back in the view, so these components keep no drafts. The
 * key and the limit are both saved through `editor.connectKey`, and each section compares the form
 * with the stored credential to decide whether its button can be used.
 */
import {
  isCloudflareAiGatewayProvider,
  isCloudflareModelProvider,
} from "#contract/models/cloudflare.ts";
import { API_KEY_EXAMPLE } from "#i18n/field-examples.ts";
import { useI18n } from "#i18n/t.ts";
import { providerNameOf } from "#shared/models/catalog.ts";
import { MIN_API_KEY_LENGTH } from "#shared/models/connect-request.ts";
import { connectionMaxTokensField } from "#shared/models/connection-form.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { SettingsFooter } from "#ui/settings/settings-group.tsx";
import type { SectionProps } from "../editor/connection-editor.ts";
import { Block, Disclosure, ExactField, NumberField, SecretField } from "./connection-fields.tsx";
import { ConnectionStatus, FeedbackLine } from "./connection-status.tsx";
import { ProviderSignIn } from "./sign-in-card.tsx";

/** The form for a provider of the catalogue. */
export function ProviderForm(props: SectionProps) {
  const { t } = useI18n();
  const { me, provider, selected, credential } = props.view;
  // `provider` is a string, so this is false until `me` has loaded, and `me` is defined wherever
  // it is true.
  const isHosted = me?.hostCredentialProvider === provider;
  return (
    <>
      {isHosted ? (
        <SettingsFooter>
          {t("Uses this server's own {source} credentials to access {provider}.", {
            source: me.hostCredentialSource ?? "",
            provider: providerNameOf(selected),
          })}
        </SettingsFooter>
      ) : null}
      <ConnectionStatus {...props} />
      {isHosted && !credential ? (
        <Disclosure title={t("Use your own key")}>
          <WaysIn {...props} />
        </Disclosure>
      ) : (
        <WaysIn {...props} />
      )}
      {credential ? <Limits {...props} /> : null}
    </>
  );
}

/**
 * What is offered follows from the catalogue entry. A sign-in card and a key can appear together;
 * an entry with "oauth" gets no key field, but a Cloudflare provider still gets the section for
 * its ids. With neither a key nor a sign-in, a footer says so.
 */
function WaysIn(props: SectionProps) {
  const { t } = useI18n();
  const { provider, selected, feedback, signIn } = props.view;
  const takesKey = selected.auth !== "oauth";
  const feedbackLine = <FeedbackLine feedback={feedback} section="connection" />;
  // Below the card the key's section is disabled, and would push a refused code's error out of sight.
  return (
    <Block>
      {selected.signIn ? <ProviderSignIn {...props} /> : null}
      {signIn ? feedbackLine : null}
      {takesKey || isCloudflareModelProvider(provider) ? <KeySection {...props} /> : null}
      {takesKey || selected.signIn ? null : (
        <SettingsFooter>
          {t(
            "This subscription sign-in is not available in Velmorix yet. Use a deployment credential or choose another provider.",
          )}
        </SettingsFooter>
      )}
      {signIn ? null : feedbackLine}
    </Block>
  );
}

function KeySection({ view, editor }: SectionProps) {
  const { t } = useI18n();
  const { provider, selected, credential, form, isBusy } = view;
  const isRouted = isCloudflareModelProvider(provider);
  const key = form.apiKey.trim();
  // With a stored connection, a blank key means that the ids alone are to be saved.
  const savesIdsOnly = isRouted && credential !== undefined && key === "";
  // Compared after trimming, with a missing id as "". Stored "a1" and typed "a1 " count as equal,
  // while "a2" counts as a change.
  const haveIdsChanged =
    form.accountId.trim() !== (credential?.accountId ?? "") ||
    form.gatewayId.trim() !== (credential?.gatewayId ?? "");
  // A typed key is measured without its outer spaces and needs no change of the ids beside it.
  const isComplete = savesIdsOnly ? haveIdsChanged : key.length >= MIN_API_KEY_LENGTH;
  const canSave = !isBusy && view.hasValidRouting && isComplete;
  // The keyboard's submit calls this too and knows nothing of the disabled button, so the
  // condition is checked here again.
  const save = () => void (canSave && editor.connectKey());

  function buttonLabel() {
    // The limit's save shares the busy value "connect". The feedback's section tells which of the
    // two buttons should say that it is saving.
    if (view.busy === "connect" && view.feedback.section === "connection") return t("Saving…");
    if (savesIdsOnly) return t("Save");
    return credential ? t("Replace API key") : t("Connect API key");
  }

  // The computed key makes an edit of just this one id, which clears old feedback but leaves the
  // probe alone.
  const idField = (field: "accountId" | "gatewayId", label: string) => (
    <ExactField
      title={label}
      label={label}
      value={form[field]}
      onChangeText={(text) => editor.edit({ [field]: text })}
      editable={!isBusy}
    />
  );

  return (
    <>
      {isRouted ? idField("accountId", t("Account ID")) : null}
      {isCloudflareAiGatewayProvider(provider) ? idField("gatewayId", t("Gateway ID")) : null}
      {selected.auth === "oauth" ? null : (
        <SecretField
          title={credential || !selected.signIn ? t("API key") : t("Or connect an API key")}
          label={t("API key")}
          placeholder={credential?.hasKey ? t("Paste a replacement key") : t(API_KEY_EXAMPLE)}
          value={form.apiKey}
          onChangeText={(apiKey) => editor.edit({ apiKey })}
          onSubmitEditing={save}
          editable={!isBusy}
        />
      )}
      <NativeActionButton
        label={buttonLabel()}
        prominence={credential ? "secondary" : "primary"}
        fill
        disabled={!canSave}
        isGuarded
        onPress={save}
      />
    </>
  );
}

function Limits({ view, editor }: SectionProps) {
  const { t } = useI18n();
  const { provider, credential, form, feedback, isBusy } = view;
  // Both sides are the field's text, so typing the stored value back takes the button away again.
  const hasChanged = form.maxTokens !== connectionMaxTokensField(provider, credential?.maxTokens);
  // Routing is judged from the ids now in the form, so an invalid one typed above blocks this save
  // as well.
  const canSave = hasChanged && !isBusy && view.hasValidRouting;
  // Submitting from the keyboard works even while no button is shown; without a change, `canSave`
  // is false and nothing is sent.
  const save = () => void (canSave && editor.connectKey(true));
  return (
    <Disclosure title={t("Advanced")}>
      <NumberField
        label={t("Maximum output tokens")}
        digits={6}
        value={form.maxTokens}
        onChangeText={(maxTokens) => editor.edit({ maxTokens })}
        onSubmitEditing={save}
        editable={!isBusy}
      />
      {hasChanged ? (
        <NativeActionButton
          label={
            view.busy === "connect" && feedback.section === "limits" ? t("Saving…") : t("Save")
          }
          prominence="secondary"
          fill
          disabled={!canSave}
          onPress={save}
        />
      ) : null}
      <FeedbackLine feedback={feedback} section="limits" />
    </Disclosure>
  );
}
