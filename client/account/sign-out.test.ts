/*
 * Compares what is left on the device after different ends of a session. Before each test seven
 * traces are laid: token, person, bot, unsent messages, a saved chat, a last answer and the
 * phone's network cache. `left` names those still there, in a fixed order, and each row of the
 * table gives an end and the names expected after it.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { files } from "#platform/device/files.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import { person, serviceForEachTest } from "#tests/service.ts";
import { rpc } from "../api/rpc.ts";
import { currentApiBase, setCachedApiBase } from "../session/server.ts";
import { loadSessionToken } from "../session/session.ts";
import { lastAnswers } from "../stores/last-answers.ts";
import { loadLastBotId, saveLastBotId } from "../stores/last-bot.ts";
import { changePassword } from "./account.ts";
import { sayGoodbye, signOut } from "./sign-out.ts";

/** What a phone has, and no browser. Its notifications can't be stopped, which holds nobody up. */
const phone = vi.hoisted(() => ({ hasAnswers: false }));
vi.mock(import("#platform/runtime/native-modules.ts"), () => ({
  notificationService: () =>
    Object({ resume: async () => {}, stop: () => Promise.reject(new Error("No answer")) }),
  networkCache: () => ({ clear: () => void (phone.hasAnswers = false) }),
}));

serviceForEachTest({ upTo: "space" });

const outbox = "documents/outbox/sends-v4.json";
const chat = "cache/saved-chats-v2/chat.json";
const scopeKey = "velmorix.integrations-scope";

beforeEach(async () => {
  files.writeText(outbox, "[]");
  files.writeText(chat, "{}");
  lastAnswers.set("usage", {});
  phone.hasAnswers = true;
  await saveLastBotId("bot");
  await rpc("me"); // stores who that is
});

/** What of the session is still on this device. */
async function left() {
  const kept = {
    token: Boolean(await loadSessionToken()),
    person: Boolean(await secureStore.read(scopeKey)),
    bot: Boolean(await loadLastBotId()),
    messages: files.exists(outbox),
    chats: files.exists(chat),
    answers: lastAnswers.has("usage"),
    network: phone.hasAnswers,
  };
  // A false value gives an empty array, which `flatMap` drops, so only the names of what is kept
  // remain.
  return Object.entries(kept).flatMap(([name, value]) => (value ? name : []));
}

/** The server ends the session without this device knowing, and refuses the next call. */
async function refused() {
  // Sent by hand, because `sayGoodbye` clears nothing on the device: it still holds the token when
  // the next call is refused.
  const authorization = `Bearer ${await loadSessionToken()}`;
  await sayGoodbye({ apiBase: currentApiBase(), headers: { authorization } });
  await rpc("me").catch(() => {});
}

// The last row calls `setCachedApiBase` alone, without `saveApiBase`, which would clear token and
// space first.
test.for([
  ["the person leaves", signOut, []],
  ["the server ends the session", refused, []],
  [
    "the password changes",
    () => changePassword(person.password, "battery staple"),
    ["token", "bot", "messages"],
  ],
  [
    "the server changes",
    async () => setCachedApiBase("https://other.example"),
    ["token", "person", "bot", "chats", "answers", "network"],
  ],
] as const)("what stays on the device when %s", async ([, end, expected]) => {
  // All seven have to be there first, or an empty list afterwards would prove nothing.
  expect(await left()).toHaveLength(7);
  await end();
  expect(await left()).toEqual(expected);
});
