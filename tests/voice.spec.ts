/*
 * Holds calls with a bot, read-aloud messages and dictation to what a person sees and hears, and
 * to leaving no audio open behind them. `scriptSpeech` replaces the browser's own speech, so a
 * test can talk for the person and end the bot's sentences. `watchAudio` instead lets real
 * recording and playing run and reports what is open, with an empty list as the goal. Either is
 * set up before the chat opens. Outside the managed deployment a voice must then be chosen, and
 * the first use of a provider asks for consent.
 */
import type { Page } from "@playwright/test";
import { orderFault, releaseHeld } from "#service/faults.ts";
import {
  expect,
  holdRequests,
  pressGuarded,
  sendFirst,
  signUp,
  test,
  type TestServer,
} from "./app.ts";
import { hear, scriptSpeech, watchAudio, withMicrophone } from "./audio.ts";

// Holds for the whole file, the managed tests included.
test.use(withMicrophone);

const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });

/**
 * Leaves the chat open with nothing sent, so a test decides itself what the first message is.
 */
async function openChat(page: Page, server: TestServer) {
  await signUp(page, server);
  await page.getByRole("button", { name: "Ada" }).click();
}

/** Without a voice, "Call" leads to the settings. */
async function chooseVoice(page: Page, apiKey?: string) {
  await button(page, "Call").click();
  // A key connects a hosted voice, whose calls then ask for consent to "Example Voices". Without
  // one, the device's own voice is taken.
  if (apiKey) {
    await page.getByLabel("API key").fill(apiKey);
    await pressGuarded(button(page, "Connect"));
  } else {
    await button(page, /^This device/).click();
  }
  // The sample can be heard once the voice is ready. Going back sooner could leave the choice
  // unmade, and "Call" would lead to the settings again.
  await expect(button(page, "Hear a sample")).toBeEnabled();
  await page.goBack();
}

/**
 * Without recognition in the browser, a call has to record and send the sound away. It works from
 * the next page load, so it must come before `openChat`.
 */
const withoutRecognition = (page: Page) =>
  page.addInitScript(
    () =>
      void Object.assign(globalThis, {
        SpeechRecognition: undefined,
        webkitSpeechRecognition: undefined,
      }),
  );

async function allow(page: Page, recipient: string) {
  // A call may ask for two consents in a row, both with an "Allow" button. The recipient's name
  // makes sure that the right one is answered.
  await expect(page.getByText(`Share data with ${recipient}?`)).toBeVisible();
  await button(page, "Allow").click();
}

test("a call with the real recorder and player ends at the goodbye and leaves one card", async ({
  page,
  server,
}) => {
  // Sound is recorded and played in real time, so the test gets three times the usual limit.
  test.slow();
  const live = await watchAudio(page);
  await withoutRecognition(page);
  await openChat(page, server);
  await chooseVoice(page, "a good key");
  // The goodbye comes third. It would end the call, perhaps before its transcript is open.
  await orderFault(server.url, { procedure: "voice/transcribe", times: 2 });
  // The order above lets two transcriptions pass, so this hold meets the third.
  await orderFault(server.url, { procedure: "voice/transcribe", held: true });
  await button(page, "Call").click();
  await allow(page, "Example Voices");
  await expect.poll(live).toContain("recorder");
  // This consent comes later than the one for the voice, when the first words are to go to the
  // bot.
  await allow(page, "Example Models");
  await button(page, "Transcript").click();
  await expect(page.getByText("How is the weather today?", { exact: true }).first()).toBeVisible();
  await releaseHeld(server.url);
  await expect(button(page, "Hang up")).toBeHidden();
  // The goodbye must close the recorder, the player and the microphone, not just the screen.
  await expect.poll(live).toEqual([]);

  await button(page, "Show transcript").click();
  await expect(page.getByText("Okay, goodbye.")).toBeVisible();
});

test("what lay under a call takes no press when the call goes", async ({ page, server }) => {
  await scriptSpeech(page);
  await openChat(page, server);
  await chooseVoice(page);
  // "approve" makes the bot ask for a permission, which puts a "Deny" button in the chat below the
  // call.
  await sendFirst(page, "approve");
  await button(page, "Call").click();
  await button(page, "Hang up").waitFor();
  const deny = button(page, "Deny");
  await expect(deny).toBeEnabled();
  // Runs as one piece inside the page, since a press sent from the test would arrive too late for
  // the moment in question.
  await button(page, "Hang up").evaluate(async (hangUp: HTMLElement) => {
    const below = Array.from(document.querySelectorAll("button")).find(
      ({ textContent }) => textContent === "Deny",
    );
    hangUp.click();
    // Looks once a frame until the call has left the document, then lets one more timer pass.
    while (hangUp.isConnected) await new Promise(requestAnimationFrame);
    await new Promise((resolve) => setTimeout(resolve));
    // A `detail` of 1 makes it look like a press of a pointer; `click()` would give 0, as a key
    // does. It goes straight to the button, whatever lies above.
    below?.dispatchEvent(new MouseEvent("click", { bubbles: true, detail: 1 }));
  });
  // Still enabled means that the question was not answered.
  await expect(deny).toBeEnabled();
});

test("the person interrupts the bot, walks away with the call, and says goodbye", async ({
  page,
  server,
}) => {
  // `say` speaks for the person, and `finishSpeech` ends the sentence that the bot is at. Until
  // then the bot counts as speaking.
  const speech = await scriptSpeech(page);
  await openChat(page, server);
  await chooseVoice(page);
  await button(page, "Call").click();
  await expect.poll(speech.lastSpoken).toMatch(/^Hello.*, Ada here\.$/);
  await speech.finishSpeech();
  await speech.say("good morning");
  // Asked with the first words alone; the later ones go through without it.
  await allow(page, "Example Models");
  await expect.poll(speech.lastSpoken).toBe("Hi! Write help to see what I can do.");
  await speech.finishSpeech();
  await speech.say("approve");
  await expect.poll(speech.lastSpoken).toBe("Allow Send email?");
  // The question is still being spoken, so the press answers it in the middle of the sentence.
  await pressGuarded(button(page, "Allow once"));
  await expect.poll(speech.lastSpoken).toBe("Sent.");

  await button(page, "Transcript").click();
  await button(page, "Settings").click();
  // A trial makes Playwright's checks without the click, and fails if something else would receive
  // it.
  await button(page, /^This device/).click({ trial: true }); // the card must not cover it
  await page.goBack();

  await page.goBack();
  await button(page, "Ada").click({ trial: true }); // nor this
  // Words that can't be sent bring up an error but do not end the call, as the next ones show once
  // the network is back.
  await page.context().setOffline(true);
  await speech.say("can you hear me");
  await expect(page.getByText("Could not reach the server")).toBeVisible();
  await page.context().setOffline(false);
  await speech.say("one more thing");
  await expect.poll(speech.lastSpoken).toContain("You said: “one more thing”");
  await speech.say("okay bye");
  await expect.poll(speech.lastSpoken).toBe("Goodbye, talk soon!");
  await button(page, "On a call with Ada").click();
  // The call lasts until the goodbye has been spoken to its end, which is why it can still be
  // opened from its card a line earlier.
  await speech.finishSpeech();
  await expect(button(page, "Hang up")).toBeHidden();
  // Going to other screens and losing the network must not split the call into several cards.
  await expect(page.getByText("Voice chat")).toHaveCount(1);
});

test("a call asks with its options, and takes the last words before hanging up", async ({
  page,
  server,
}) => {
  const speech = await scriptSpeech(page);
  await openChat(page, server);
  await chooseVoice(page);
  await button(page, "Call").click();
  await expect.poll(speech.lastSpoken).toContain("Ada here.");
  await speech.finishSpeech();
  await speech.say("choice");
  await allow(page, "Example Models");
  // The question and its options are spoken one by one. The next piece starts when `finishSpeech`
  // ends the present one, so leaving that out would keep the poll at the old text.
  for (const piece of ["What shall I start with?.", "Sort my inbox.", "Plan a trip."]) {
    await expect.poll(speech.lastSpoken).toBe(piece);
    await speech.finishSpeech();
  }
  await expect.poll(speech.lastSpoken).toBe("Look something up");
  await speech.finishSpeech();
  await speech.say("remember the milk for me");
  // Hangs up with no wait after the last words, which must reach the chat all the same.
  await button(page, "Hang up").click();
  await expect(page.getByText("You said: “remember the milk for me”").first()).toBeVisible();
});

test("a call that records takes the last words before hanging up too", async ({ page, server }) => {
  const live = await watchAudio(page);
  await withoutRecognition(page);
  await openChat(page, server);
  await chooseVoice(page, "a good key");
  await sendFirst(page, "hi"); // nobody is asked for a consent after the call
  // Keeps the words untranscribed while the call is hung up, which is the case under test.
  await orderFault(server.url, { procedure: "voice/transcribe", held: true });
  // "Call" has taken the place of "Send", and takes no press right after one there.
  const call = button(page, "Call");
  // A press that comes too early is ignored, so it is tried again until the button is gone. The
  // short limits keep one try from using up the time of the others.
  await expect(async () => {
    // On a busy machine, the call may have begun after the last look.
    if (await call.isVisible()) await call.click({ timeout: 1000 });
    await expect(call).toBeHidden({ timeout: 1000 });
  }).toPass();
  await allow(page, "Example Voices");
  await expect.poll(live).toContain("recorder");
  // Gives the recorder something to hand over before the call ends.
  await hear(page, 1000);
  await button(page, "Hang up").click();
  // The devices must close while the transcription is still held. Releasing it first would hide a
  // call that keeps the microphone until the answer.
  await expect.poll(live).toEqual([]);
  await releaseHeld(server.url);
  await expect(page.getByText("Voice chat")).toBeVisible();
  await button(page, "Show transcript").click();
  await expect(page.getByText("Hello there.", { exact: true })).toBeVisible();
});

test("muting closes the microphone, and twenty calls leave nothing behind", async ({
  page,
  server,
}) => {
  test.slow();
  const live = await watchAudio(page);
  await withoutRecognition(page);
  await openChat(page, server);
  // What the microphone hears is sent also after hanging up.
  await page.route("**/api/voice/transcribe", (route) => route.fulfill({ json: { text: "" } }));
  // The greeting fails at once, so each call listens right after its cue.
  await chooseVoice(page, "a rejected key");
  await button(page, "Call").click();
  await allow(page, "Example Voices");
  await expect(page.getByText("Your voice provider key was rejected.")).toBeVisible();
  await expect.poll(live).toContain("microphone");
  await button(page, "Mute").click();
  // The call itself goes on, so its player stays while the microphone is given back.
  await expect.poll(live).toEqual(["player"]);
  await button(page, "Hang up").click();
  // Starts at 1, as the call above was the first: 19 more make twenty.
  for (let call = 1; call < 20; call += 1) {
    await button(page, "Call").click();
    // Even calls wait until the microphone is open. Odd ones hang up at once, perhaps while it is
    // still opening, and one that opens late must be closed too.
    if (call % 2 === 0) await page.waitForFunction(() => liveAudio().includes("microphone"));
    await button(page, "Hang up").click();
  }
  await expect.poll(live).toEqual([]);
});

test("a refused microphone ends the call with a word", async ({ page, server }) => {
  await page.addInitScript(() => {
    // With the query failing as well, the app learns of the refusal only by asking for the
    // microphone.
    navigator.permissions.query = () => Promise.reject(new Error("Unknown"));
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new Error("Denied"));
  });
  await openChat(page, server);
  await chooseVoice(page, "a good key");
  await button(page, "Call").click();
  await allow(page, "Example Voices");
  await expect(page.getByText("Allow microphone access to call a bot.")).toBeVisible();
  await expect(button(page, "Hang up")).toBeHidden();
});

test("a message is read aloud by a hosted voice, which can pause", async ({ page, server }) => {
  const live = await watchAudio(page);
  await openChat(page, server);
  await chooseVoice(page, "a good key");
  await sendFirst(page, "hi");
  // Nothing may be playing yet, or the buttons below could belong to another message.
  await expect(button(page, "Stop")).toBeHidden();
  await page.getByText("to see what I can do").last().click({ button: "right" });
  await page.getByText("Speak message").click();
  await allow(page, "Example Voices");
  await button(page, "Pause").click();
  await button(page, "Play").click();
  // "Stop" goes when the message has been read to its end, so playing did go on after the pause.
  await expect(button(page, "Stop")).toBeHidden();
  await expect(page.getByText("Could not speak")).toBeHidden();
  // A single look, not a poll: by the time the button is gone, the player must be closed already.
  expect(await live()).toEqual([]);
});

test("a bot that is set to speak reads each new reply aloud, once", async ({ page, server }) => {
  const speech = await scriptSpeech(page);
  // Turns the setting on in the server's real answer, for the whole list of bots, without going
  // through the settings.
  await page.route("**/rpc/bots/list", async (route) => {
    const response = await route.fetch();
    const body = (await response.text()).replaceAll('"autoSpeak":false', '"autoSpeak":true');
    await route.fulfill({ response, body });
  });
  await openChat(page, server);
  await chooseVoice(page);
  await sendFirst(page, "hi");
  // Waits for speech to begin, whatever it is. The full list is compared further down.
  await expect.poll(speech.lastSpoken).toBeDefined();
  await button(page, "Stop").click();
  await expect(button(page, "Stop")).toBeHidden();
  // The list holds what was spoken since the page loaded, so a reply read twice would show, which
  // `lastSpoken` could not tell.
  expect(await page.evaluate(() => scripted.spoken)).toEqual([
    "Hi! Write help to see what I can do.",
  ]);
  // A request may still be in the handler when the test ends, and its error would count against
  // the test.
  await page.unrouteAll({ behavior: "ignoreErrors" });
});

test("asking for another bot carries the call into that bot's chat", async ({ page, server }) => {
  const speech = await scriptSpeech(page);
  await openChat(page, server);
  await chooseVoice(page);
  await button(page, "Call").click();
  await expect.poll(speech.lastSpoken).toContain("Ada here.");
  await speech.finishSpeech();
  await speech.say("switch to Milo");
  await expect.poll(speech.lastSpoken).toBe("OK, switching to Milo.");
  // The switch waits for this sentence: Milo speaks once it has ended.
  await speech.finishSpeech();
  await expect.poll(speech.lastSpoken).toMatch(/^Milo here\./);
  await expect(button(page, "On a call with Milo")).toBeVisible();
  // The chat under the call has to change as well, not just the voice.
  await expect(page.getByRole("textbox", { name: "Message Milo" })).toBeVisible();
  await speech.finishSpeech();

  // With another bot's chat open, it rests there: the call would hear it.
  await page.goBack();
  await page.getByRole("button", { name: "Ada" }).click();
  await page.getByText("What can you do?").last().waitFor();
  await page.getByText("Write help").last().click({ button: "right" });
  // Seen first, so that the missing entry below is looked for in a menu that is open.
  await expect(page.getByText("Select text")).toBeVisible();
  await expect(page.getByText("Speak message")).toBeHidden();
  await page.keyboard.press("Escape");
  await speech.say("switch to Ada");
  await expect.poll(speech.lastSpoken).toBe("OK, switching to Ada.");
  await speech.finishSpeech();
  await expect.poll(speech.lastSpoken).toMatch(/^Ada here\./);
});

test.describe("on a managed deployment", () => {
  // The buttons have Chinese names here: 实时通话 is the realtime call, 字幕 captions, 静音 mute, 挂断 hang
  // up, 语音输入 voice input, 完成录音 finish recording and 取消录音 cancel recording.
  test.use({ managed: true });

  test("a realtime call shows captions, plays sound and hangs up cleanly", async ({
    page,
    server,
  }) => {
    const live = await watchAudio(page);
    await openChat(page, server);
    await button(page, "实时通话").click();
    await allow(page, "Example Voices");
    await button(page, "字幕").click();
    // The second turn comes only after the first reply has been played.
    await expect(page.getByText("How is the weather today?")).toBeVisible();
    expect(await page.evaluate(() => soundsPlayed)).toBeGreaterThan(0);
    // Compares the order too: the socket is listed first, then the audio context, then the
    // microphone.
    expect(await live()).toEqual(["socket", "context", "microphone"]);
    await button(page, "挂断").click();
    await expect.poll(live).toEqual([]);

    // A screen that comes on top, as after a tapped notification, must not have the call over it.
    await button(page, "Ada, Chat settings").click();
    await expect(button(page, "Edit avatar")).toBeVisible(); // else the way back isn't there yet
    await page.goBack();
    await button(page, "实时通话").click();
    // "Mute" becomes enabled once the call is running. Going on sooner would test a call that is
    // still connecting.
    await expect(button(page, "静音")).toBeEnabled();
    // Brings the settings visited before on top of the call, which must end it rather than leave
    // it running unseen.
    await page.goForward();
    await expect(button(page, "挂断")).toBeHidden();
    await expect.poll(live).toEqual([]);
    await page.goBack();

    await button(page, "实时通话").click();
    await expect(button(page, "静音")).toBeEnabled();
    // The lost socket must end the call with a message and also give back the microphone.
    await server.stop();
    await expect(page.getByText("语音连接已断开")).toBeVisible();
    await expect.poll(live).toEqual([]);
  });

  test("a realtime call goes on behind another tab, and says when there is no microphone", async ({
    page,
    server,
  }) => {
    const live = await watchAudio(page);
    await openChat(page, server);
    await button(page, "实时通话").click();
    await allow(page, "Example Voices");
    await expect(button(page, "静音")).toBeEnabled();
    await page.evaluate(() => {
      // The document's own property hides the inherited one. It must be configurable, or it could
      // not be deleted further down.
      Object.defineProperty(document, "visibilityState", { value: "hidden", configurable: true });
      document.dispatchEvent(new Event("visibilitychange"));
    });
    await hear(page, 500);
    await expect(button(page, "静音")).toBeEnabled();
    await button(page, "挂断").click();
    await expect.poll(live).toEqual([]);

    await page.evaluate(() => {
      // With the own property gone, the browser's true state shows through again.
      Reflect.deleteProperty(document, "visibilityState");
      navigator.mediaDevices.getUserMedia = async () => {
        // The name is what browsers give when there is no device, as opposed to a refusal, and the
        // app words its message by it.
        throw new DOMException("Requested device not found", "NotFoundError");
      };
    });
    await button(page, "实时通话").click();
    await expect(page.getByText("无法录音，请检查麦克风")).toBeVisible();
    await expect.poll(live).toEqual([]);
  });

  test("a realtime call ends when another device deletes the bot", async ({ page, server }) => {
    // Waiting starts before the chat opens, else the request could have passed already.
    const opening = page.waitForRequest("**/rpc/threads/get");
    await openChat(page, server);
    const request = await opening;
    await button(page, "实时通话").click();
    await allow(page, "Example Voices");
    await expect(button(page, "静音")).toBeEnabled();
    const { botId } = request.postDataJSON().json;
    const { authorization = "" } = await request.allHeaders();
    // Sent beside the page with the page's own session, so the app learns of the deletion as it
    // would from another device.
    await page.request.post("/rpc/bots/remove", {
      headers: { authorization },
      data: { json: { botId, deleteMemories: false } },
    });
    await expect(button(page, "挂断")).toBeHidden();
    await expect(page.getByText("This chat was deleted.")).toBeVisible();
  });

  test("a chat has all that is its own before the server answers", async ({ page, server }) => {
    await signUp(page, server);
    // Held after the sign-up, which may need them, and before the chat opens. The buttons must
    // then come from what the app knows without these two answers.
    for (const asked of ["me", "voice/status"]) await holdRequests(page, `**/rpc/${asked}`);
    await page.getByRole("button", { name: "Ada" }).click();
    await expect(button(page, "语音输入")).toBeVisible();
    await expect(button(page, "在网页创建和管理任务")).toBeVisible();
    await expect(button(page, "Send")).toBeVisible();
  });

  test("the web page for tasks leaves the chat as it is", async ({ page, server }) => {
    await openChat(page, server);
    // Waits from before the click, so that a fast popup isn't missed.
    const opening = page.waitForEvent("popup");
    await button(page, "在网页创建和管理任务").click();
    await expect((await opening).getByText("Go back to Velmorix.")).toBeVisible();
    // Typing works only if the chat is still there in its own tab.
    await page.getByRole("textbox", { name: /^Message/ }).fill("Still here");
  });

  test("dictation adds to the draft, which can't be sent meanwhile", async ({ page, server }) => {
    const live = await watchAudio(page);
    await openChat(page, server);
    const field = page.getByRole("textbox", { name: /^Message/ });
    await field.fill("Note:");
    await expect(button(page, "语音输入")).toBeVisible();
    // Measured after the button has appeared, as its coming could still move the field.
    const place = await field.boundingBox();
    await button(page, "语音输入").click();
    await allow(page, "Example Voices");
    await expect(button(page, "完成录音")).toBeEnabled();
    await expect(button(page, "Send")).toBeDisabled();
    expect(await field.boundingBox()).toEqual(place);
    // The keyboard's way to send must be shut as well. Had it worked, the draft would be missing
    // from the value below.
    await field.press("Control+Enter");
    await hear(page, 500);
    await button(page, "完成录音").click();
    // "Note:" ends without a space, so one is put before the dictated words.
    await expect(field).toHaveValue("Note: This is what I dictated.");
    await expect(button(page, "Send")).toBeEnabled();
    expect(await live()).toEqual([]);

    // Nine lines that end in a line break: enough text to scroll, and no space is added before the
    // dictation.
    const full = "a line\n".repeat(9);
    await field.fill(full);
    await button(page, "语音输入").click();
    await expect(button(page, "完成录音")).toBeEnabled();
    await hear(page, 500);
    // Losing the microphone ends the recording, but what was said before is still written down.
    await page.evaluate(() => unplugMicrophone());
    await expect(page.getByText("麦克风已断开")).toBeVisible();
    await button(page, "OK").click();
    await expect(field).toHaveValue(`${full}This is what I dictated.`);
    // The height of text hidden below the visible part, which is 0 at the very end. Less than 2
    // allows for rounded pixels.
    const below = () =>
      field.evaluate((text) => text.scrollHeight - text.clientHeight - text.scrollTop);
    await expect.poll(below).toBeLessThan(2);

    await button(page, "语音输入").click();
    await expect(button(page, "完成录音")).toBeEnabled();
    // Pressed by key, since the button then vanishes with the focus on it, which must go to the
    // field and not get lost.
    await button(page, "取消录音").press("Enter");
    await expect(field).toBeFocused();
    await expect(button(page, "语音输入")).toBeEnabled();
    expect(await live()).toEqual([]);
  });
});
