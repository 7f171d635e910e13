/*
 * Follows files from being picked to being sent, opened, shown and deleted. The pickers hand over
 * what a test has put into `next`, and the fake file system can lose a file by a text in its
 * content, hold reading back, or tell whether a text is still stored. With a killed app or a
 * failing server added, the tests check that a message keeps its files, names the ones it lost,
 * and still sends the rest. Others cover how pictures, sounds and documents show, and that a
 * sign-out clears the disk.
 */
import { expect, test } from "vitest";
import { sunset } from "#service/agent/media.ts";
import { inChat, send, signedIn } from "../app.ts";
import { files } from "../fakes/files.ts";
import { motion } from "../fakes/motion.ts";
import { pickers } from "../fakes/pickers.ts";
import { pictureFolder } from "../fakes/pictures.ts";
import { sharing } from "../fakes/sharing.ts";
import type { View } from "../fakes/views.ts";
import { audio } from "../fakes/voice.ts";
import { type Phone, switchOn } from "../phone.ts";

async function attach(phone: Phone, source: string) {
  await phone.press("Attach file");
  await phone.press(source);
}

test("a photo and a document are attached, outlast a killed app, and open again", async () => {
  const { phone, server } = await inChat();
  const picker = pickers.of(phone);
  picker.allowsCamera = false;
  await attach(phone, "Camera");
  await phone.sees("Skipped Camera (permission denied)");
  picker.next = [
    { name: "sea.png", mimeType: "image/png", content: sunset(), width: 3000, height: 4000 },
  ];
  await attach(phone, "Photo library");
  await phone.sees("Remove sea.png");
  await phone.until("the scaled photo", () => picker.scaled.length > 0);
  // Only the longer side is given. The 4000 pixels of height become 1600, and the width follows in
  // proportion: 3000 × 1600 / 4000 = 1200.
  expect(picker.scaled).toEqual([{ height: 1600, format: "png", compress: 0.7 }]);
  // A name with path parts in it. The shared copy below is called "a_.._b", with each slash
  // replaced, so the name can't lead out of its folder.
  picker.next = [{ name: "a/../b", mimeType: "x/y", content: "some bytes" }];
  await attach(phone, "File");
  await phone.sees("Remove a/../b");
  // The failed upload leaves the message unsent, with both its files, at the moment the app is
  // killed.
  await server.fault({ procedure: "artifacts/create", status: 503 });
  await phone.press("Send");
  await phone.sees(/Not sent/);

  // The fakes belong to one phone, so from here on they are asked about `again`.
  const again = switchOn(phone.kill());
  await again.press(/^Ada/);
  await again.press("📎 a/../b");
  const { uri } = await again.until("the share sheet", () => sharing.of(again)[0]);
  expect(uri).toMatch(/^file:\/\/\/cache\/artifact-shares\/[\w-]+\/a_\.\._b$/);
  expect(files.of(again).read(uri).toString()).toBe("some bytes");

  await again.press("Open image sea.png");
  await again.sees("Close image");
  await again.sees("sea.png");
  // Gives `false` until `clampOffset` is among the names, which keeps the polling going, and then
  // the whole list. That list is compared as an exact set, so one more function without a worklet
  // fails the test.
  const reached = await again.until("the gestures", () => {
    const names = motion.of(again).functionsReachedFrom(/zoomableImage/i);
    return names.some((name) => name.startsWith("clampOffset")) && names;
  });
  // Only closing the screen leaves the display thread, by the library's own way back.
  expect(new Set(reached.filter((name) => name.startsWith("no worklet")))).toEqual(
    new Set(["no worklet: leaveOwnedScreen", "no worklet: runWorkletOnJS"]),
  );
  await again.back();
  await again.seesNo("Close image");

  await again.back();
  // Every PNG file has these letters in its first bytes, so this takes the stored picture away.
  // With the server failing too, the app can get it from neither side.
  files.of(again).lose("PNG");
  await server.fault({ procedure: "artifacts/get", status: 503 });
  await again.press(/^Ada/);
  await again.sees("Tap to open");
  await again.sees("Open image sea.png"); // the frame, not the small placeholder
});

test("a message waits in its chat for its files, and goes without the one that got lost", async () => {
  const { phone } = await inChat();
  // Reading stops until the returned function is called, which keeps the first message waiting for
  // its files.
  const finishReading = files.of(phone).holdReading();
  pickers.of(phone).next = [
    { name: "plan.txt", mimeType: "text/plain", content: "the plan" },
    { name: "map.txt", mimeType: "text/plain", content: "the map" },
  ];
  await attach(phone, "File");
  await phone.sees("Remove map.txt");
  await send(phone, "for Friday");
  await phone.seesNo("Remove map.txt");
  await send(phone, "and this");
  await phone.sees(/^for Friday, plan.txt, map.txt. Sending… Tap for options/);
  await phone.back();
  // The file has to go before reading resumes, or it would be read in time and sent.
  files.of(phone).lose("the map");
  finishReading();
  await phone.sees("map.txt (permission denied)");
  await phone.press("OK");

  await phone.press(/^Ada/);
  // The later message went through although the one before it was held up and then failed.
  await phone.sees(/^You said: “and this”/);
  await phone.press(/^for Friday, plan.txt, map.txt \(permission denied\). Not sent/);
  await phone.press("Send the rest");
  await phone.sees("📎 plan.txt");
  await phone.sees(/^You said: “for Friday”/);
});

test("a waiting message whose stored file is gone says so, and goes with the others", async () => {
  const { phone, server } = await inChat();
  pickers.of(phone).next = [
    { name: "map.txt", mimeType: "text/plain", content: "the map" },
    { name: "plan.txt", mimeType: "text/plain", content: "the plan" },
  ];
  await attach(phone, "File");
  await phone.sees("Remove plan.txt");
  // The server asks for a wait of 60 seconds, so the message is still unsent when its stored file
  // disappears and the app is killed.
  await server.fault({ procedure: "artifacts/create", status: 429, retryAfter: "60" });
  await send(phone, "for Friday");
  await phone.sees(/Not sent/);
  files.of(phone).lose("the map");

  const again = switchOn(phone.kill());
  await again.sees("map.txt (no longer available)");
  await again.press("OK");
  await again.press(/^Ada/);
  // The lost file is listed last, with the reason after its name, although it was picked first.
  await again.press(/^for Friday, plan.txt, map.txt \(no longer available\). Not sent/);
  await again.press("Send the rest");
  await again.press("📎 plan.txt");
  const { uri } = await again.until("the share sheet", () => sharing.of(again)[0]);
  expect(files.of(again).read(uri).toString()).toBe("the plan");
});

test("a photo is there after Android has ended the app behind the camera, in its own chat", async () => {
  const { phone } = await inChat();
  const picker = pickers.of(phone);
  picker.next = [{ name: "sea.png", mimeType: "image/png", content: sunset() }];
  picker.outlivesApp = true;
  await attach(phone, "Camera");
  // The picker has used up its photo, so the picture is taken. Only now may the app be killed.
  await phone.until("the camera", () => picker.next.length === 0);

  const again = switchOn(phone.kill());
  // Another bot's chat is opened first. A photo that simply went to the next open chat would end
  // up here and be missing from Ada's.
  await again.press(/^Otto/);
  await again.sees("Message Otto");
  await again.back();
  await again.press(/^Ada/);
  await again.sees(/^Remove photo-\d+\.jpg$/);
});

/**
 * The label alone could also match a view around the picture. Only the picture itself is given an
 * `onLoad`.
 */
const isPicture = ({ given }: View) =>
  given["accessibilityLabel"] === "A harbour at dusk" && "onLoad" in given;

test("a picture in a message takes its own size at once, and keeps it", async () => {
  const { phone } = await inChat();
  await send(phone, "remote");
  await phone.press(/^A harbour at dusk/);
  const frameOf = (width: number) =>
    phone.find(({ props, children }) => props["width"] === width && children.some(isPicture));
  async function load() {
    const picture = await phone.find(isPicture);
    // Android shrinks what it has to show whole, and gives the size that is left.
    const [width, height] = picture.given["contentFit"] === "fill" ? [900, 1800] : [60, 120];
    phone.fire(picture, "topLoad", { source: { width, height } });
  }
  await load();
  await frameOf(900);
  await load();
  // After the second load the frame still has its first size, and 900 / 1800 gives 0.5.
  expect((await frameOf(900)).props["aspectRatio"]).toBe(0.5);
});

test("a sound plays and a document shows", async () => {
  const { phone } = await inChat();
  await send(phone, "audio");
  await phone.press("Play");
  await phone.until("the sound", () => audio.of(phone).played[0]?.endsWith(".wav"));
  // The app gives the audio focus back when the sound has ended, which lets other apps' music go
  // on.
  await phone.until("other apps' music", () => audio.of(phone).inFocus.size === 0);
  await send(phone, "document");
  await phone.press(/packing-list/);
  await phone.sees("A light jacket");
  await phone.back();
  await phone.seesNo("Close preview");
});

test("nothing that was picked, opened, seen or recorded outlasts the sign-out", async () => {
  const { phone } = await inChat();
  pickers.of(phone).next = [{ name: "diary.txt", mimeType: "text/plain", content: "Dear diary" }];
  await attach(phone, "File");
  await phone.sees("Remove diary.txt");
  await phone.open("/artifacts");
  await phone.press("Packing list, Milo");
  await phone.sees("A light jacket");
  // The photo and the recording are put straight into the folders that have to be cleared, without
  // going through the camera or the microphone.
  files.of(phone).put(`${pictureFolder}/1.0`, "a photo");
  files.of(phone).put("/cache/Audio/recording-1.aac", "half a sentence");
  const kept = ["Dear diary", "light jacket", "a photo", "half a sentence"];
  const left = () => kept.filter((text) => files.of(phone).hold(text));
  // All four texts must be on the disk first, or finding none after the sign-out would prove
  // nothing.
  expect(left()).toEqual(kept);
  await phone.open("/account");
  await phone.press("Sign out");
  await phone.sees("Email");
  await phone.until("the files to go", () => left().length === 0);
});

test("artifacts are searched in the header, shown and deleted", async () => {
  const { phone } = await signedIn();
  await phone.open("/artifacts");
  await phone.sees("Packing list, Milo");
  // The search field belongs to the native header, so its change event is fired directly.
  const search = await phone.find((view) => view.name === "RNSSearchBar");
  phone.fire(search, "topChangeText", { text: "budget" });
  await phone.seesNo("Packing list, Milo");
  await phone.press("Lisbon budget, Ada");
  await phone.press(/^v3 \(/);
  await phone.press(/^v1 \(/);
  const page = await phone.find(
    (view) =>
      view.name === "RNCWebView" && JSON.stringify(view.given["newSource"]).includes("480 €"),
  );
  // Android lets a page navigate when the app is too busy to refuse, as with a flood of messages.
  expect(page.props).toMatchObject({
    messagingEnabled: false,
    newSource: {
      html: expect.stringMatching(/^<!doctype html>[^<]*<meta[^<]*<meta [^<]*frame-src 'none'/),
    },
  });
  // The first press asks and the second confirms. The search for "budget" is still in place, so
  // the list then speaks of no matching artifacts.
  await phone.press("Delete");
  await phone.sees(/all 3 versions/);
  await phone.press("Delete");
  await phone.sees("No matching artifacts");
});
