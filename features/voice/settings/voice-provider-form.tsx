/*
 * Draws the fields for connecting the shown provider, and below them the list of its voices. The
 * values and handlers come from the settings hook; the form keeps no state of its own. Which
 * fields appear depends on the provider: a compatible server gets an address and two model names,
 * while a speech model field is shown only where the hook allows it. Fields for connecting are
 * sent together by the button, but the speech model and the voice are saved on their own.
 */
import { StyleSheet, View } from "react-native";
import {
  DEFAULT_COMPATIBLE_STT_MODEL,
  DEFAULT_COMPATIBLE_TTS_MODEL,
} from "#contract/models/voice.ts";
import { SPEECH_MODEL_MAX_LENGTH } from "#contract/text-limits.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { FormField, type FormFieldProps } from "#ui/forms/form-field.tsx";
import { secretFieldTraits } from "#ui/secrets/secret-fields.ts";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import type { VoiceFields, VoiceSettingsState } from "./use-voice-settings.ts";
import { VoiceChoice } from "./voice-choice.tsx";

/**
 * Only a placeholder: it is never sent as a value.
 */
const SERVER_EXAMPLE = "http://192.168.1.10:8880/v1";

interface VoiceProviderFormProps {
  settings: VoiceSettingsState;
  /** A space's connection goes only with the space's own settings. */
  canDisconnect: boolean;
}

/** Connects the selected provider, and offers its voices. */
export function VoiceProviderForm({ settings, canDisconnect }: VoiceProviderFormProps) {
  const { t } = useI18n();
  const { connection, isCompatible, fields, edit, connect, saveSpeechModel } = settings;
  // Set while an action of the form runs, but not while a speech model is being saved, so the
  // buttons stay usable then.
  const { isBusy } = settings.action;
  // Ties a field to its edit and lets the submit key connect. Props written after the spread win,
  // which is how the separate speech model field replaces `connect` with its own save. That field
  // saves on submit and on blur; the hook skips the second when the value is the same.
  const bound = (name: keyof VoiceFields) => ({
    value: fields[name],
    onChangeText: (text: string) => edit({ [name]: text }),
    onSubmitEditing: connect,
  });
  // The stored key is not shown, so the hint is what tells that typing here replaces it.
  const keyHint = connection ? t("Paste a replacement key") : t("Paste your API key");
  // A compatible server may have no key, so its button speaks of connecting again.
  const again = isCompatible ? t("Reconnect") : t("Replace key");
  return (
    <>
      <View style={styles.form}>
        {isCompatible ? (
          <Field
            {...bound("baseUrl")}
            label={t("Server URL")}
            placeholder={SERVER_EXAMPLE}
            inputMode="url"
          />
        ) : null}
        <Field
          {...bound("apiKey")}
          label={t("API key")}
          placeholder={isCompatible ? t("Optional") : keyHint}
          secureTextEntry
          {...secretFieldTraits("api_key")}
        />
        {isCompatible ? (
          <>
            <Field
              {...bound("ttsModel")}
              label={t("Speech model")}
              placeholder={DEFAULT_COMPATIBLE_TTS_MODEL}
            />
            <Field
              {...bound("sttModel")}
              label={t("Transcription model")}
              placeholder={DEFAULT_COMPATIBLE_STT_MODEL}
            />
          </>
        ) : null}
        <NativeActionButton
          label={connection ? again : t("Connect")}
          disabled={isBusy || !settings.canConnect}
          isGuarded
          onPress={connect}
        />
        {connection && canDisconnect ? (
          <NativeActionButton
            label={settings.isDisconnecting ? t("Disconnecting…") : t("Disconnect")}
            prominence="destructive"
            disabled={isBusy}
            onPress={() => settings.disconnect(connection.provider)}
          />
        ) : null}
      </View>
      {settings.hasSpeechModel ? (
        <Field
          {...bound("speechModel")}
          label={t("Speech model")}
          placeholder={t("Optional")}
          maxLength={SPEECH_MODEL_MAX_LENGTH}
          readOnly={isBusy}
          returnKeyType="done"
          onSubmitEditing={() => void saveSpeechModel()}
          onBlur={() => void saveSpeechModel()}
        />
      ) : null}
      <SettingsGroup label={t("Voice")}>
        {settings.voices.map(({ id, label }) => (
          <VoiceChoice
            key={id}
            title={label}
            selected={id === fields.voiceId}
            disabled={isBusy}
            onPress={() => settings.chooseVoice(id)}
          />
        ))}
      </SettingsGroup>
    </>
  );
}

/**
 * Turns off correction, capitals and autofill, which would spoil keys, addresses and model names.
 * The caller's props come last, so a field such as the API key can set its own traits over these.
 */
const Field = (props: FormFieldProps) => (
  <SettingsSection label={props.label}>
    <FormField
      autoCapitalize="none"
      autoCorrect={false}
      autoComplete="off"
      importantForAutofill="no"
      {...props}
    />
  </SettingsSection>
);

const styles = StyleSheet.create({ form: { gap: 12 } });
