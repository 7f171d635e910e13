/*
 * Tests the settings hooks of a bot against a test service: what Save does when it is refused,
 * fails, loses its answer or ends after the person has left, how it mixes with settings that are
 * stored on their own, and how earlier instructions are restored. The last tests choose a voice on
 * the device, with fixtures in place of audio and speech. `stack.steps` holds the navigation, so
 * an empty list means that no screen was closed, and a "back" that Save has closed this one.
 */
import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { device } from "#features/voice/device.fixture.ts";
import { saveDeviceVoiceEnabled } from "#features/voice/preferences.ts";
import { voiceForBot } from "#features/voice/reading/device-voices.ts";
import { files } from "#platform/device/files.ts";
import { answerAlert } from "#tests/alerts.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { useBotSettings } from "./use-bot-settings.ts";
import { useDeviceVoice } from "./use-device-voice.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));
vi.mock("#platform/media/audio-player.ts", () => import("#features/voice/device.fixture.ts"));
vi.mock("#platform/media/device-speech.ts", () => import("#features/voice/device.fixture.ts"));

const service = serviceForEachTest();
const stored = () => rpc("bots/get", { botId: service.botId });

/**
 * Starts the form from what is stored at this moment. An update through `rpc` before it belongs to
 * the starting point, while one after it is a change from elsewhere that the form doesn't know of.
 * The hook gets no model data, as on a screen where the models are still loading.
 */
async function open() {
  stack.path = "/bot-settings";
  const bot = await stored();
  return renderHook(() => useBotSettings(bot, undefined)).result;
}

test("a refused save keeps what was typed, and doesn't change the computer twice", async () => {
  const form = await open();
  // Comes after `open`, so the form still takes the stored instructions to be empty.
  await rpc("bots/update", { botId: service.botId, instructions: "From elsewhere" });
  act(() => form.current.edit({ instructions: "Mine", computerMode: "dedicated" }));
  await act(() => form.current.save());
  expect(form.current).toMatchObject({
    error: expect.stringContaining("Save again to replace them"),
    copy: { instructions: "Mine" },
    isSaving: false,
    isDirty: true,
  });
  expect(stack.steps).toEqual([]);
  // Half of the save went through: the computer mode is stored, while the instructions from
  // elsewhere are untouched.
  expect(await stored()).toMatchObject({
    instructions: "From elsewhere",
    computerMode: "dedicated",
  });

  // Would fail the second save if it sent the computer mode again, so the step back below proves
  // that it didn't.
  await service.fault({ procedure: "bots/setComputer", status: 500 });
  await act(() => form.current.save());
  expect(stack.steps).toEqual([["back", undefined]]);
  // The text that was replaced isn't lost. It heads the history, newest first, with the empty
  // start below it.
  expect(await stored()).toMatchObject({
    instructions: "Mine",
    instructionHistory: [{ instructions: "From elsewhere" }, { instructions: "" }],
  });
});

test("a save that failed for another reason doesn't hide a change from elsewhere", async () => {
  const form = await open();
  await rpc("bots/update", { botId: service.botId, instructions: "From elsewhere" });
  // Meets the first save, which so fails without telling of the change. The second must still
  // warn, and not take itself for the repeated save that replaces the other text.
  await service.fault({ procedure: "bots/update", status: 500 });
  act(() => form.current.edit({ instructions: "Mine" }));
  await act(() => form.current.save());
  await act(() => form.current.save());
  expect(form.current.error).toContain("Save again to replace them");
});

test("the failure of a rename is gone with the next try", async () => {
  const form = await open();
  await service.fault({ procedure: "bots/update", status: 500 });
  act(() => form.current.instant.name.update("Grace"));
  await waitFor(() => expect(form.current.error).toEqual(expect.any(String)));
  // The same name as before. Since it was never stored, it must be sent again and not be skipped
  // as unchanged.
  act(() => form.current.instant.name.update("Grace"));
  await act(() => form.current.instant.name.flush());
  expect(form.current.error).toBeUndefined();
  expect(await stored()).toMatchObject({ name: "Grace" });
});

test("whoever comes back during a save finds what they are saving", async () => {
  const form = await open();
  // This hold catches the update of Save and the next one that of the rename, so both are
  // unfinished when the form is opened again.
  await service.fault({ procedure: "bots/update", held: true });
  act(() => form.current.edit({ instructions: "Mine" }));
  const saving = form.current.save();
  await service.fault({ procedure: "bots/update", held: true });
  act(() => form.current.instant.name.update("Grace"));
  // A second hook stands for the screen opened anew. The bot it starts from has neither change
  // yet, so what it shows must come from the saves under way.
  const again = await open();
  expect(again.current).toMatchObject({ copy: { instructions: "Mine" }, isSaving: true });
  expect(again.current.instant.name.value).toBe("Grace");
  await service.release();
  await act(() => saving);
  expect(again.current).toMatchObject({ bot: { instructions: "Mine" }, isDirty: false });
});

test("a save whose answer got lost is no change from elsewhere", async () => {
  const form = await open();
  // The service stores the update, but the caller sees a failure.
  await service.fault({ procedure: "bots/update", lost: true });
  act(() => form.current.edit({ instructions: "Mine", description: "Reads" }));
  await act(() => form.current.save());
  expect(form.current).toMatchObject({ error: expect.any(String), isDirty: true });
  // The stored instructions now differ from those the form was opened with, but equal what it sent
  // itself. This save must go through without a warning.
  await act(() => form.current.save());
  expect(form.current).toMatchObject({ error: undefined, isDirty: false });
  expect(stack.steps).toEqual([["back", undefined]]);
});

test("a refused restore shows the instructions as they are now", async () => {
  await rpc("bots/update", { botId: service.botId, instructions: "First" });
  const form = await open();
  // Makes the history entry that is restored below stale, as the form was opened before it.
  await rpc("bots/update", { botId: service.botId, instructions: "From elsewhere" });
  // Not awaited, since the restore first waits for the alert that the next line answers.
  void form.current.restore(form.current.history[0]!);
  await answerAlert("Restore", "Restore");
  await waitFor(() => expect(form.current.error).toBe("The instructions were changed meanwhile"));
  expect(form.current).toMatchObject({ copy: { instructions: "From elsewhere" }, isDirty: false });
});

test("Save waits for a switch that is being stored, and fails with it", async () => {
  const form = await open();
  // The delay keeps the switch's save open while Save is called, and the status then refuses it.
  await service.fault({ procedure: "bots/update", delay: 150, status: 403, message: "Not here" });
  act(() => form.current.instant.notify.update(false));
  expect(form.current.instant.notify.value).toBe(false);
  act(() => form.current.edit({ computerMode: "dedicated" }));
  await act(() => form.current.save());
  // Save takes over the message of the refused switch, which is back on, and the form stays open.
  expect(form.current).toMatchObject({ error: "Not here", instant: { notify: { value: true } } });
  expect(stack.steps).toEqual([]);
});

test("a save that ends after the person has left closes no other screen", async () => {
  const form = await open();
  act(() => form.current.edit({ description: "Reads" }));
  // Not awaited, so that the blur comes while the save is still running.
  act(() => void form.current.save());
  stack.blur();
  await waitFor(() => expect(form.current.isBusy).toBe(false));
  // Leaving doesn't cancel the save. Only the step back is left out.
  expect((await stored()).description).toBe("Reads");
  expect(stack.steps).toEqual([]);
});

test("nor does a conversation that is cleared by then", async () => {
  const form = await open();
  await service.fault({ procedure: "threads/clear", held: true });
  void form.current.clearConversation();
  await answerAlert("Clear conversation", "Clear conversation");
  // The person leaves while the clearing is held, and it ends only after that.
  stack.blur();
  await service.release();
  await waitFor(() => expect(form.current.isBusy).toBe(false));
  expect((await stored()).preview).toBe("");
  expect(stack.steps).toEqual([]);
});

test("earlier instructions come back, and other edits stay", async () => {
  await rpc("bots/update", { botId: service.botId, instructions: "First" });
  await rpc("bots/update", { botId: service.botId, instructions: "Second" });
  const form = await open();
  act(() => form.current.edit({ instructions: "Third", description: "Reads" }));
  // With typed instructions that differ from the stored "Second" there is no history to restore
  // from, so a restore can't replace unsaved text. Typing "Second" again brings the history back,
  // with "First" on top.
  expect(form.current.history).toEqual([]);
  act(() => form.current.edit({ instructions: "Second" }));
  void form.current.restore(form.current.history[0]!);
  await answerAlert("Restore", "Restore");
  await waitFor(() => expect(form.current.isBusy).toBe(false));
  expect(form.current.copy).toMatchObject({ instructions: "First", description: "Reads" });
  const history = form.current.history.map(({ instructions }) => instructions);
  // The restore stores "First" and adds the replaced "Second" to the front, before the two entries
  // that were there.
  expect(history).toEqual(["Second", "First", ""]);
});

const voices = ["en-us-x-aaa-local", "en-us-x-bbb-local", "en-us-x-ccc-local"] as const;

async function openVoices() {
  device.voices = voices.map((identifier) => ({ identifier, language: "en-US" }));
  await saveDeviceVoiceEnabled(true);
  const { result } = renderHook(() => useDeviceVoice(service.botId, " Ada "));
  await waitFor(() => expect(result.current.voices).toHaveLength(3));
  return result;
}

/**
 * Makes one write fail and lets later ones through. The spy is removed when the test ends, also if
 * it fails.
 */
function failNextWrite() {
  const write = vi.spyOn(files, "writeText").mockImplementationOnce(() => {
    throw new Error("The disk is full");
  });
  onTestFinished(() => write.mockRestore());
}

test("of several voices chosen at once, only the last counts and speaks", async () => {
  const row = await openVoices();
  // One write fails, yet the last choice must end up stored and without an error, as only it still
  // matters.
  failNextWrite();
  act(() => {
    // Chosen in one go with none awaited, so each choice replaces one that is still being stored.
    for (const voice of voices) void row.current.chooseVoice(voice);
  });
  await waitFor(() => expect(device.spoken).not.toEqual([]));
  expect(device.spoken).toMatchObject([{ text: "Hi, I'm Ada.", voice: voices[2] }]);
  expect(row.current).toMatchObject({ chosen: voices[2], error: undefined });
  expect(await voiceForBot(service.botId)).toBe(voices[2]);
});

test("a voice that can't be stored is taken back", async () => {
  const row = await openVoices();
  const { chosen } = row.current;
  failNextWrite();
  // Takes a voice other than the current one, or it wouldn't show whether the choice was taken
  // back.
  await act(() => row.current.chooseVoice(voices.find((voice) => voice !== chosen)!));
  expect(row.current).toMatchObject({ chosen, error: "Could not save that voice" });
  // A voice is heard only once it is stored, so the failed one stays silent.
  expect(device.spoken).toEqual([]);
  act(() => row.current.retry());
  await waitFor(() => expect(row.current.error).toBeUndefined());
});
