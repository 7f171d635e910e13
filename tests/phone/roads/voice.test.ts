import { expect, test } from "vitest";
import { call, inChat } from "../app.ts";
import { files } from "../fakes/files.ts";
import { audio, recognition, speech } from "../fakes/voice.ts";

test("the device reads a message aloud, and holds a call until the goodbye", async () => {
  const { phone } = await inChat();
  const ear = recognition.of(phone);
  const says = (text: string) =>
    phone.until(text, () => speech.of(phone).find((each) => each.text.includes(text)));
  await call(phone);
  await phone.press("This device");
  await phone.sees("Hear a sample");
  await phone.back();

  await phone.longPress(/^Hi! Write/);
  await phone.press("Speak message");
  expect((await says("Write help to see")).voice).toBe("en-us-x-sfg-local");

  await call(phone);
  await says("Ada here.");
  await phone.until("the recognizer", () => ear.isListening);
  ear.hear("okay goodbye");
  await says("Goodbye, talk soon!");
  await phone.seesNo("Hang up");
  await phone.sees("Voice chat");
  await phone.until("silence", () => !ear.isListening && audio.of(phone).players === 0);

  await call(phone);
  await phone.until("the recognizer", () => ear.isListening);
  ear.hear("remember the milk");
  await phone.press("Hang up");
  await phone.sees(/^You said: “remember the milk”/);
});

test("without recognition, a call records clips, though the app is left, and plays a provider's", async () => {
  const { phone, server } = await inChat();
  const sound = audio.of(phone);
  recognition.of(phone).isAvailable = false;
  await call(phone);
  await phone.type("API key", "a good key");
  await phone.press("Connect");
  await phone.sees("Hear a sample");
  await phone.back();

  // Else the call would come to its goodbye by itself.
  await server.fault({ procedure: "voice/transcribe" });
  await server.fault({ procedure: "voice/transcribe", held: true });
  sound.pausesRecordings = true;
  await call(phone);
  await phone.press("Allow");
  await phone.press("Transcript");
  await phone.sees("Hello there.");
  await phone.until("the second word", () => sound.words === 2);
  await phone.press("Hang up");
  await server.release();
  await phone.press("Show transcript");
  await phone.sees("How is the weather today?");
  await phone.until("silence", () => sound.players + sound.recorders === 0);
  expect(sound.played).toContainEqual(expect.stringMatching(/velmorix-voice-\d+\.mp3$/));
  expect(files.of(phone).hold("recorded sound")).toBe(false);
});

test("a managed deployment takes dictation, and its calls need the native part", async () => {
  const { phone } = await inChat({ server: { managed: true } });
  await phone.press("语音输入");
  await phone.press("Allow");
  await phone.press("完成录音");
  await phone.find((view) => view.props["text"] === "This is what I dictated.");
  expect(audio.of(phone).formats).toEqual(["aac_adts"]);
  await phone.press("语音输入");
  await phone.sees("完成录音");
  audio.of(phone).breakRecording();
  await phone.sees("麦克风已断开");
  await phone.press("OK");
  await phone.press("实时通话");
  await phone.sees("请更新App后使用实时通话");
  await phone.press("关闭");
});
