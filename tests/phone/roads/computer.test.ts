/*
 * Drives the app on a simulated phone against a test server, first through the takeover of a bot's
 * computer and then through its routines. The test plays the part of the web page: `connect` finds
 * the web view, reports it as connected, and returns a function that runs the scripts the app has
 * injected. What those scripts post goes back into the app as `topMessage` events. The second test
 * mixes taps on the phone with direct calls to the server, made with the phone's own session
 * token.
 */
import { runInNewContext } from "node:vm";
import { expect, test } from "vitest";
import { inChat, send } from "../app.ts";
import { system } from "../fakes/system.ts";
import { type View, views } from "../fakes/views.ts";
import type { Phone } from "../phone.ts";

/**
 * A view without an address gives "", which holds no `/mode/`, so the search in `connect` passes
 * over it.
 */
const addressOf = ({ props }: View) => /"uri":"([^"]+)"/.exec(JSON.stringify(props))?.[1] ?? "";

/** Waits for a web view of this mode, and lets its page connect. */
async function connect(phone: Phone, mode: string, other?: View) {
  const page = await phone.find(
    (view) =>
      view.name === "RNCWebView" &&
      addressOf(view).includes(`/${mode}/`) &&
      view.tag !== other?.tag,
  );
  const { origin, hash } = new URL(addressOf(page));
  // The fragment reads like a query once its "#" is cut off. The id found there goes back to the
  // app in the "connected" message.
  const connectionId = new URLSearchParams(hash.slice(1)).get("tovelaConnection");
  const post = (data: string) => phone.fire(page, "topMessage", { data, url: origin });
  post(JSON.stringify({ tovelaScreen: "connected", connectionId, mode }));

  const typed: unknown[] = [];
  const window = {
    tovelaComputerKeyboard: { run: (command: unknown) => typed.push(command) },
    ReactNativeWebView: { postMessage: post },
  };
  /** Runs the scripts that the app has sent to the page since the last time. */
  function runScripts() {
    // `splice(0)` empties the list that the app writes to, so no command runs twice. Commands for
    // other views are dropped here too, not kept for a later call.
    for (const { view, name, args } of views.of(phone).commands.splice(0)) {
      if (view.tag !== page.tag || name !== "injectJavaScript") continue;
      runInNewContext(String(args[0]), { window, location: { origin } });
    }
    // The same growing array comes back from each call, so its length counts all the commands
    // since the page connected.
    return typed;
  }
  return { page, runScripts };
}

test("a person takes over a bot's computer, types, and hands it back", async () => {
  const { phone } = await inChat();
  await send(phone, "computer");
  await phone.sees(/The site wants proof/);
  await phone.press("Bot actions");
  await phone.press("Open computer");
  await connect(phone, "view");
  await phone.press("Take control");
  const { page, runScripts } = await connect(phone, "control");

  // The page hasn't answered the probe yet, so these wait.
  await phone.type("Computer keyboard", "Привет");
  await phone.press("Control");
  await phone.press("Left");
  await phone.submit("Computer keyboard");
  // This first run answers the probe. What the app sends in return comes after the list was
  // emptied, so it takes later runs to reach the page.
  expect(runScripts()).toEqual([]);
  await phone.until("three commands", () => runScripts().length === 3);
  // "Control" holds for the next key only: the arrow has it, and the Return after it doesn't.
  expect(runScripts()).toEqual([
    { type: "text", text: "Привет" },
    { type: "key", name: "ArrowLeft", control: true },
    { type: "key", name: "Return" },
  ]);

  system.of(phone).moveTo("background");
  await phone.seesNo("Computer keyboard");
  system.of(phone).moveTo("active");
  // The return brings a web view with a new tag, so `page` and `runScripts` belong to a view that
  // is gone.
  await phone.find((view) => view.name === "RNCWebView" && view.tag !== page.tag);
  await phone.press("I’m done");
  await phone.sees("Take control");

  await phone.press("More computer actions");
  await phone.press("Update computer");
  await phone.sees("Updating Team Computer");
  await phone.seesNo("Updating Team Computer");
  await phone.back();
  await phone.sees(/Thanks, I am in/);
});

test("a routine is switched, another deleted, and a run opens its message", async () => {
  const { phone, server } = await inChat();
  const token = phone.device.setup.storage.secrets["velmorix.session_token"];
  const headers = { authorization: `Bearer ${token}` };
  const call = async (procedure: string) => {
    const reply = await fetch(`${server.url}/rpc/${procedure}`, { method: "POST", headers });
    return (await reply.json()).json;
  };
  await phone.open(`/routines?botId=${(await call("bots/list"))[0].id}&name=Ada`);
  await phone.sees("Weekdays at 3:30 PM (Asia/Tokyo), Paused");
  await phone.press("Active: Daily briefing");
  await phone.longPress("Tokyo market close, Off");
  await phone.press("Delete");
  await phone.seesNo("Tokyo market close");

  // A chat of another space comes on top, as by a notification.
  const { spaces } = await call("spaces/list");
  const other = spaces.find((space: { isDefault: boolean }) => !space.isDefault);
  await phone.open(`/thread?botId=${other.bots[0].id}&spaceId=${other.id}`);
  await phone.sees(`Message ${other.bots[0].name}`);
  await phone.back();
  await phone.press("Active: Daily briefing");
  await phone.sees("Daily briefing, On");
  await phone.press("Active: Daily briefing");

  await phone.press("Daily briefing, Off");
  await phone.sees(/^Paused, Every day at 8:00 AM/);
  await phone.press("Load older runs");
  await phone.seesNo("Load older runs");
  // Matches a row that starts with a date, such as "Jun 5,". Without one, the press looks for "a
  // run", which at least reads well in the failure.
  await phone.press(phone.names().find((name) => /^\w{3} \d+,/.test(name)) ?? "a run");
  await phone.sees("Message Ada");
});
