/*
 * Holds the state and the actions of the voice settings form. What the person types lies as edits
 * over the records from the server, and each action sends its change, brings the records up to
 * date and then drops the edits that are now stored. Changes to the server go through one queue;
 * most of them also run through the form's action, which carries the busy state and the error.
 * Saving the speech model is the exception: it uses the queue but leaves the form usable.
 */
import { useIsFocused } from "expo-router";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { errorText } from "#client/errors/error-text.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { createTaskQueue } from "#client/session/task-queue.ts";
import { OPENAI_COMPATIBLE_PROVIDER_ID } from "#contract/models/connections.ts";
import { useI18n } from "#i18n/t.ts";
import { allowSpeech } from "#platform/media/speech-permission.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { useSavedForm } from "#ui/saving/use-saved-form.ts";
import {
  querySpace,
  settingsKey,
  settingsRpc,
  type SettingsTarget,
} from "#ui/settings/settings-target.ts";
import { loadDeviceVoiceEnabled, saveDeviceVoiceEnabled } from "../preferences.ts";
import { speakQueue } from "../reading/reader.ts";
import { useDeviceSwitch } from "./use-device-switch.ts";
import { useVoiceRecords } from "./use-voice-records.ts";

/**
 * Counted after trimming; a shorter key leaves the connect button disabled.
 */
const MIN_KEY_LENGTH = 8;
/** The one provider whose speech model can be chosen. */
const FISH_AUDIO = "fish-audio";

export type VoiceFields = Record<
  "apiKey" | "voiceId" | "speechModel" | "baseUrl" | "ttsModel" | "sttModel",
  string
>;

interface Form {
  /** What was typed or chosen lies over the connection's own values, so a reload can't undo it. */
  edits: Partial<VoiceFields>;
  /** The one for which the form was sent. */
  provider: string | undefined;
}

export type VoiceSettingsState = ReturnType<typeof useVoiceSettings>;

/** Who speaks, for the account or for one space, and all that can be done about it. */
export function useVoiceSettings(target: SettingsTarget) {
  const { t } = useI18n();
  const { scope } = target;
  const call = settingsRpc(target);
  const action = useSavedForm<Form>(`voice ${settingsKey(target)}`, {
    edits: {},
    provider: undefined,
  });
  const { edits } = action.fields;
  // The provider for which the form was last sent is the first wish, so a form that comes back
  // with its edits also comes back with their provider.
  const records = useVoiceRecords(target, action.fields.provider);
  const { entry, connection, connections, status } = records;
  const deviceVoice = useDeviceSwitch(
    loadDeviceVoiceEnabled,
    saveDeviceVoiceEnabled,
    scope === "account",
  );
  const sample = useAction();
  const [isDisconnecting, setDisconnecting] = useState(false);
  /** One change at a time: the answer to an earlier one would bring back what a later one replaced. */
  const [inTurn] = useState(createTaskQueue);
  // The speech model sent last and not yet answered. Submitting and leaving the field both save,
  // and this keeps the second from sending the same value again.
  const speechModelOnItsWay = useRef<string>(undefined);

  // A stored voice "x" with the edit "y" gives "y"; once the edit is dropped, the stored value
  // shows again. The API key has no stored value here, so it starts empty.
  const fields: VoiceFields = {
    apiKey: "",
    voiceId: connection?.voiceId ?? "",
    speechModel: connection?.speechModel ?? "",
    baseUrl: connection?.endpoint ?? "",
    ttsModel: connection?.ttsModel ?? "",
    sttModel: connection?.sttModel ?? "",
    ...edits,
  };
  const provider = entry?.id ?? "";
  const isCompatible = provider === OPENAI_COMPATIBLE_PROVIDER_ID;
  // A compatible server needs only its address, as its key is optional. For the others a key of 7
  // characters is refused and one of 8 is enough.
  const canConnect = isCompatible
    ? fields.baseUrl.trim() !== ""
    : fields.apiKey.trim().length >= MIN_KEY_LENGTH;

  // Starts from the newest edits, not those of this render, so that a change made after a wait
  // keeps what was typed meanwhile.
  const setEdits = (next: (last: Partial<VoiceFields>) => Partial<VoiceFields>) =>
    action.change({ edits: next(action.read().fields.edits) });

  function edit(changes: Partial<VoiceFields>) {
    // A key that is half typed must not end up with another provider when the status changes.
    records.choose(provider);
    setEdits((last) => ({ ...last, ...changes }));
  }

  const run = (fallback: string, work: () => Promise<unknown>) =>
    void action.run(() => inTurn(work), { fallback });

  const selectProvider = (id: string) =>
    run(t("Could not load voice settings"), async () => {
      // Remembered so that a failed switch can turn the device's voice on again.
      const wasOnDevice = deviceVoice.isOn === true;
      if (wasOnDevice) await deviceVoice.set(false);
      records.choose(id);
      action.change({ edits: {} });
      // A provider can speak only with a voice. Without a stored one the provider is just shown,
      // and `chooseVoice` makes it speak later.
      const voiceId = connections.find((each) => each.provider === id)?.voiceId;
      if (voiceId && status?.provider !== id) {
        await call("voice/setVoice", { voiceId, provider: id, scope }).then(
          records.showStatus,
          async (failure: unknown) => {
            // Undoes the switch with the provider and edits from the moment of the press, then
            // throws so that the action shows the error.
            records.choose(provider);
            action.change({ edits });
            if (wasOnDevice) await deviceVoice.set(true);
            throw new Error(errorText(failure, t("Could not save that voice")));
          },
        );
      }
      await records.refetch(id);
    });

  async function sendConnection() {
    // Kept with the form, so that the edits stay tied to the provider they were typed for.
    action.change({ provider });
    const saved = await call("voice/connect", {
      provider,
      scope,
      ...connectInput(provider, fields),
    });
    // The key is dropped as soon as the server has it, so it doesn't stay in the form if the
    // refetch fails.
    edit({ apiKey: "" });
    await records.refetch(saved.provider);
    // The other edits go only after the refetch; dropped earlier, the fields would fall back to
    // the old values for a moment.
    action.change({ edits: {} });
  }

  function connect() {
    // Checked here too, because the keyboard's submit key calls this without the disabled button.
    if (canConnect)
      void action.save(() => inTurn(sendConnection), { fallback: t("Could not connect") });
  }

  const disconnect = (id: string) =>
    run(t("Could not disconnect"), async () => {
      // Set when the queue reaches this work. It is cleared on failure as well, while the edits
      // are dropped only on success.
      setDisconnecting(true);
      await call("voice/disconnect", { provider: id })
        .then(() => records.refetch(id))
        .finally(() => setDisconnecting(false));
      action.change({ edits: {} });
    });

  /** Locks nothing: the press that takes the focus out of the field is meant for what it hits. */
  async function saveSpeechModel() {
    const speechModel = fields.speechModel.trim();
    // With "a" stored and "b" on its way, another "b" is skipped, but going back to "a" is sent,
    // since "b" would otherwise win.
    const latest = speechModelOnItsWay.current ?? connection?.speechModel;
    if (!connection || speechModel === latest) return;
    speechModelOnItsWay.current = speechModel;
    action.setError(undefined);
    try {
      await inTurn(async () =>
        records.showConnection(
          await call("voice/setSpeechModel", { provider, scope, speechModel }),
        ),
      );
      // The edit is dropped only if the field still holds what was sent. If "s1" was sent and
      // "s12" has been typed since, "s12" stays.
      setEdits(({ speechModel: typed, ...others }) =>
        typed === undefined || typed.trim() === speechModel
          ? others
          : { ...others, speechModel: typed },
      );
    } catch (failure) {
      action.tell(failure, { fallback: t("Could not save that speech model") });
    }
    // A newer save may have put its own value here, and that one must stay until it is answered.
    if (speechModelOnItsWay.current === speechModel) speechModelOnItsWay.current = undefined;
  }

  // On a phone the way back leaves the focus in the field, so what was typed may not be saved yet.
  const saveTyped = useEffectEvent(() => {
    if (edits.speechModel !== undefined) void saveSpeechModel();
  });
  const isOpen = useIsFocused();
  // The cleanup runs when the screen loses focus or unmounts. As an effect event, `saveTyped` sees
  // the latest edits there, not those from when the screen opened.
  useEffect(() => (isOpen ? () => saveTyped() : undefined), [isOpen]);

  const chooseVoice = (voiceId: string) =>
    run(t("Could not save that voice"), async () => {
      // Marks the voice at once. The edit is taken away after success and failure alike: then the
      // records show either the new voice or still the old one.
      edit({ voiceId });
      await call("voice/setVoice", { voiceId, provider, scope })
        .then(() => records.refetch(provider))
        .finally(() => setEdits(({ voiceId: _chosen, ...others }) => others));
    });

  async function speakSample() {
    const text = t("Hi, this is how I'll sound when I read replies out loud.");
    // The account has no space of its own, so the selected one is used for it.
    const spaceId = querySpace(target) ?? selectedSpaceId();
    // Unlike `speakText`, a queue doesn't answer false for a sample that the person stopped.
    if (!(await speakQueue([{ text, spaceId, scope }])))
      throw new Error(t("Connect a voice provider first."));
  }

  return {
    ...records,
    action,
    deviceVoice,
    fields,
    isCompatible,
    hasSpeechModel: provider === FISH_AUDIO && connection !== undefined,
    canConnect,
    isDisconnecting,
    edit,
    toggleDeviceVoice: () =>
      run(t("Could not save that preference"), () => deviceVoice.set(!deviceVoice.isOn)),
    selectProvider,
    connect,
    disconnect,
    saveSpeechModel,
    chooseVoice,
    sample,
    playSample() {
      // Called directly in the press, before any waiting begins.
      allowSpeech();
      void sample.run(speakSample, { fallback: t("Could not play a sample") });
    },
  };
}

/**
 * Blank optional fields become undefined instead of empty strings, and fields that belong to one
 * kind of provider are left out for the others.
 */
const connectInput = (provider: string, fields: VoiceFields) => ({
  apiKey: fields.apiKey.trim(),
  voiceId: fields.voiceId || undefined,
  ...(provider === FISH_AUDIO && { speechModel: fields.speechModel.trim() }),
  ...(provider === OPENAI_COMPATIBLE_PROVIDER_ID && {
    baseUrl: fields.baseUrl.trim(),
    ttsModel: fields.ttsModel.trim() || undefined,
    sttModel: fields.sttModel.trim() || undefined,
  }),
});
