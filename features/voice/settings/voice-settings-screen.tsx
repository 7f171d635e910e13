/*
 * Shows the voice settings of the account or of one space, chosen by the route. One hook supplies
 * the state, which is passed down to the list of speakers, the provider form and the sample
 * button. A managed deployment gets a read-only notice in place of all that. The device's own
 * voice, the sample and the call sounds belong to the account and don't appear for a space.
 */
import { OPENAI_COMPATIBLE_PROVIDER_ID } from "#contract/models/connections.ts";
import type { VoiceCatalogEntry, VoiceStatus } from "#contract/models/voice.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsError, SettingsStatus } from "#ui/settings/settings-status.tsx";
import { SettingsSwitch } from "#ui/settings/settings-switch.tsx";
import { settingsKey, type SettingsTarget, settingsTarget } from "#ui/settings/settings-target.ts";
import { useCallBotId } from "../call/call-store.ts";
import {
  loadCallSoundsEnabled,
  loadWaitSoundEnabled,
  saveCallSoundsEnabled,
  saveWaitSoundEnabled,
} from "../preferences.ts";
import { playCallCue } from "../sounds/call-sounds.ts";
import { useDeviceSwitch } from "./use-device-switch.ts";
import { useVoiceSettings, type VoiceSettingsState } from "./use-voice-settings.ts";
import { VoiceChoice } from "./voice-choice.tsx";
import { VoiceProviderForm } from "./voice-provider-form.tsx";

/** How replies are read aloud, for the account or for one space. */
export function VoiceSettings() {
  const { spaceId } = useRouteParams();
  const target = settingsTarget(spaceId);
  // The key mounts a new page for another target, so the chosen provider and other local state
  // don't carry over from one space to the next.
  return <VoicePage key={settingsKey(target)} target={target} />;
}

interface VoicesProps {
  settings: VoiceSettingsState;
  isAccount: boolean;
}

function VoicePage({ target }: { target: SettingsTarget }) {
  const settings = useVoiceSettings(target);
  const { status, load, action } = settings;
  // The status decides this, so until it has loaded the ordinary page is drawn, with its loading
  // state.
  if (status?.managed) return <ManagedNotice status={status} />;
  // The content waits for the first answer, be it data or an error. After a failed load it is
  // still drawn, with empty lists, so that the account can switch to the device's voice without
  // the server.
  return (
    <SettingsPage>
      <SettingsStatus load={load} action={action} />
      {load.data === undefined && load.error === undefined ? null : (
        <Voices settings={settings} isAccount={target.scope === "account"} />
      )}
    </SettingsPage>
  );
}

function Voices({ settings, isAccount }: VoicesProps) {
  const { t } = useI18n();
  const { status, action, deviceVoice, sample } = settings;
  // The call would take the sample for the person's words.
  const isOnCall = useCallBotId() !== undefined;
  // While the device speaks, the provider form is hidden, as its voices would have no effect. The
  // sample needs somebody who can speak: the device, or a server whose status is ready.
  return (
    <>
      <SettingsError text={deviceVoice.error} />
      <Speakers settings={settings} isAccount={isAccount} />
      {settings.entry && !deviceVoice.isOn ? (
        <VoiceProviderForm settings={settings} canDisconnect={isAccount} />
      ) : null}
      {isAccount && (deviceVoice.isOn || status?.ready) ? (
        <>
          <NativeActionButton
            label={t("Hear a sample")}
            prominence="secondary"
            fill
            disabled={action.isBusy || sample.isBusy || isOnCall}
            onPress={settings.playSample}
          />
          <SettingsError text={sample.error} />
        </>
      ) : null}
      {isAccount ? <Sounds /> : null}
    </>
  );
}

/** The texts of managed deployments are Chinese. */
const ManagedNotice = ({ status }: { status: VoiceStatus }) => (
  <SettingsPage>
    <SettingsGroup footer="在聊天右上角拨打实时电话">
      <SettingsRow title="语音由管理员统一配置" />
      <SettingsRow title={`语音转文字：${status.transcription ? "已启用" : "未启用"}`} />
    </SettingsGroup>
  </SettingsPage>
);

/** The device's own voice and the providers: one of them speaks. */
function Speakers({ settings, isAccount }: VoicesProps) {
  const { t } = useI18n();
  const { catalog, connections, deviceVoice, action } = settings;
  const isOnDevice = deviceVoice.isOn === true;
  // For a space the preference is never read and stays undefined, which must not count as loading.
  // A failed read doesn't either, or the choices would stay locked.
  const isLoading = isAccount && deviceVoice.isOn === undefined && deviceVoice.error === undefined;
  const disabled = action.isBusy || isLoading;
  // A connection is shown before what the provider can do: a connected one reads "Connected" even
  // if it also transcribes.
  const isConnected = (id: string) => connections.some(({ provider }) => provider === id);
  const detailOf = ({ id, transcribe }: VoiceCatalogEntry) =>
    isConnected(id) ? t("Connected") : transcribe ? t("Speak + transcribe") : t("Speak only");
  // The server no longer offers the provider, so no form could disconnect it.
  const isOrphaned =
    isConnected(OPENAI_COMPATIBLE_PROVIDER_ID) &&
    !catalog.some(({ id }) => id === OPENAI_COMPATIBLE_PROVIDER_ID);
  // The mark in the list follows the provider on show. One that was picked but has no voice yet is
  // marked too, although it doesn't speak. With the device's voice on, no provider is marked. An
  // orphaned connection has no row in the list, so it gets a button of its own.
  return (
    <>
      {isAccount ? (
        <SettingsGroup>
          <VoiceChoice
            title={t("This device")}
            detail={
              isOnDevice
                ? t("Free, works offline")
                : t("Your phone's built-in voice. Free, no account needed")
            }
            selected={isOnDevice}
            disabled={disabled}
            onPress={settings.toggleDeviceVoice}
          />
        </SettingsGroup>
      ) : null}
      <SettingsGroup>
        {catalog.map((entry) => (
          <VoiceChoice
            key={entry.id}
            title={entry.name}
            detail={detailOf(entry)}
            selected={!isOnDevice && entry.id === settings.entry?.id}
            disabled={disabled}
            onPress={() => settings.selectProvider(entry.id)}
          />
        ))}
      </SettingsGroup>
      {isAccount && isOrphaned ? (
        <NativeActionButton
          label={t("Disconnect Self-hosted")}
          prominence="quiet"
          disabled={action.isBusy}
          onPress={() => settings.disconnect(OPENAI_COMPATIBLE_PROVIDER_ID)}
        />
      ) : null}
    </>
  );
}

/**
 * Two preferences of the device, each with its own stored value, sharing one action for saving and
 * one line for errors.
 */
function Sounds() {
  const { t } = useI18n();
  const cues = useDeviceSwitch(loadCallSoundsEnabled, saveCallSoundsEnabled, true);
  const waiting = useDeviceSwitch(loadWaitSoundEnabled, saveWaitSoundEnabled, true);
  const saving = useAction();
  // Both reads have to be settled: with one switch read and the other still pending nothing is
  // drawn, while a failed read counts as settled and leaves its switch disabled.
  const isLoading = [cues, waiting].some(({ isOn, error }) => isOn === undefined && !error);
  if (isLoading) return null; // drawn too early, the switches would be seen to turn on

  async function setCues(isOn: boolean) {
    // `set` handles a failed save itself, so the cue is played even when the preference couldn't
    // be stored.
    await cues.set(isOn);
    if (isOn) playCallCue("start").catch(() => {}); // it is only a taste
  }

  return (
    <>
      <SettingsGroup>
        <SettingsSwitch
          label={t("Call sounds")}
          value={cues.isOn === true}
          disabled={cues.isOn === undefined}
          onChange={(isOn) => void saving.run(() => setCues(isOn))}
        />
        <SettingsSwitch
          label={t("Waiting sound")}
          value={waiting.isOn === true}
          disabled={waiting.isOn === undefined}
          onChange={(isOn) => void saving.run(() => waiting.set(isOn))}
        />
      </SettingsGroup>
      <SettingsError text={saving.error ?? cues.error ?? waiting.error} />
    </>
  );
}
