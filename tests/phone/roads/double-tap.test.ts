/*
 * Checks that the second half of a double tap doesn't act on what has just taken the place of the
 * thing tapped. Each case in the table brings the phone to a screen, names what is tapped and what
 * stands there a moment later, and ends with a step that fails if the second tap got through. The
 * runner below the table calls these in that order. The last two tests are the counterpart, where
 * the second tap has to count.
 */
import { expect, test } from "vitest";
import { inChat, send, signedIn, signedOut } from "../app.ts";
import { pickers } from "../fakes/pickers.ts";
import type { Phone } from "../phone.ts";

interface Case {
  /**
   * `mails` is the server's own list, so a case can wait for a mail that is sent only after its
   * `start` has returned.
   */
  start: () => Promise<{ phone: Phone; server: { mails: string[] } }>;
  first: string | RegExp;
  /** What stands there by the time of the second tap. */
  second: string | RegExp;
  /** Only works if nothing but the first has been pressed. */
  goOn: (phone: Phone, mails: string[]) => Promise<unknown>;
}

const cases: Record<string, Case> = {
  "the code's form after the one for the address": {
    async start() {
      const { phone, server } = await signedOut();
      await phone.type("Email", "ada@example.com");
      return { phone, server };
    },
    first: "Continue",
    second: "Back",
    async goOn(phone, mails) {
      // The mail goes out because of the first tap, so it is polled for. A hit on "Back" would
      // have taken the "Code" field away.
      await phone.type("Code", await phone.until("a mail", () => mails[0]));
      await phone.sees(/^Ada/);
    },
  },
  "a link with another name": {
    start: signedOut,
    first: "Sign in",
    second: "Sign up",
    goOn: (phone) => phone.press("Sign up"),
  },
  "the way back from the screen that it opens": {
    start: signedIn,
    first: "Account",
    second: "Back",
    goOn: (phone) => phone.press("Sign out"),
  },
  "the way into the screen that it leaves": {
    async start() {
      const { phone, server } = await signedIn();
      await phone.press("Account");
      return { phone, server };
    },
    first: "Back",
    second: "Account",
    goOn: (phone) => phone.press(/^Nora/),
  },
  "what lies around a menu": {
    start: inChat,
    first: "Bot actions",
    second: "Cancel",
    // "Cancel" would have closed the menu, and "Profile" is one of its entries.
    goOn: (phone) => phone.press("Profile"),
  },
  "the call's button, where the one to send was": {
    async start() {
      const { phone, server } = await inChat();
      // The text makes the button read "Send". Once it is sent the field is empty, and "Call"
      // stands in the same place.
      await phone.type(/^Message/, "hello");
      return { phone, server };
    },
    first: "Send",
    second: "Call",
    goOn: (phone) => phone.press("Call"),
  },
  "the call's button, where the one to stop was": {
    async start() {
      // The bot works for longer than the test takes.
      const { phone, server } = await signedIn({ server: { pace: 200 } });
      await phone.press(/^Ada/);
      await send(phone, "search");
      await phone.press("Allow");
      return { phone, server };
    },
    first: "Stop",
    second: "Call",
    goOn: (phone) => phone.press("Call"),
  },
  "the buttons of a dialog that the system draws": {
    async start() {
      const { phone, server } = await signedIn();
      await phone.press("Account");
      return { phone, server };
    },
    first: "Edit name",
    second: "Cancel",
    goOn: (phone) => phone.type("Name", "Ada Lovelace"),
  },
  "the buttons of an alert": {
    start: signedIn,
    first: "Create",
    second: "New bot",
    goOn: (phone) => phone.press("New group chat"),
  },
  "the entries of a menu": {
    async start() {
      const { phone, server } = await signedIn();
      await phone.open("/approvals");
      return { phone, server };
    },
    first: /purchase/,
    second: "Remove",
    goOn: (phone) => phone.press("Remove"),
  },
  "the next attachment": {
    async start() {
      const { phone, server } = await inChat();
      pickers.of(phone).next = ["plan.txt", "map.txt"].map((name) => ({
        name,
        mimeType: "text/plain",
        content: name,
      }));
      await phone.press("Attach file");
      await phone.press("File");
      // This is the second of the two files, so both are attached. When the first goes, this one
      // moves up under the finger.
      await phone.sees("Remove map.txt");
      return { phone, server };
    },
    first: "Remove plan.txt",
    second: "Remove map.txt",
    goOn: (phone) => phone.press("Remove map.txt"),
  },
};

// The key of each case fills the `%s`, which is why the keys read as the end of a sentence.
test.each(Object.entries(cases))(
  "the second half of a double tap doesn't hit %s",
  async (_, { start, first, second, goOn }) => {
    const { phone, server } = await start();
    await phone.doublePress(first, second);
    await goOn(phone, server.mails);
  },
);

test("two taps on what stays are two", async () => {
  const { phone } = await signedIn();
  // Looks the button up anew on each call, to read its current state. `Object` turns a missing
  // state into an empty object, so the check fails with `undefined` instead of throwing.
  const isOn = async () =>
    Object(
      (await phone.find(({ given }) => given["accessibilityLabel"] === "Activity")).props[
        "accessibilityState"
      ],
    ).selected;
  await phone.press("Activity");
  expect(await isOn()).toBe(true);
  // Two taps switch it off and on again, so it ends as it began. If the second were swallowed, it
  // would end switched off.
  await phone.doublePress("Activity");
  expect(await isOn()).toBe(true);
});

test("a double tap likes a message", async () => {
  const { phone } = await inChat();
  await phone.doublePress(/^Hi! Write/);
  await phone.sees(/👍/);
});
