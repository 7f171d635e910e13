import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { resetI18n, setUiLocale } from "#i18n/locale.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import { answerRequests, json, noAnswer, type SentRequest } from "#tests/network.ts";
import { saveApiBase } from "../account/server-change.ts";
import { setCachedApiBase } from "../session/server.ts";
import {
  clearSessionToken,
  currentSessionGeneration,
  loadSessionToken,
  renewSessionTokenIfCurrent,
  saveSessionToken,
} from "../session/session.ts";
import { clearSpace, selectedSpaceId, selectSpace, setSelectedSpace } from "../session/space.ts";
import { loadVerifiedIntegrationsScope } from "../session/verified-scope.ts";
import { configureClientBuild } from "./client-build.ts";
import { HttpError } from "./http-error.ts";
import {
  isServerReachable,
  noteServerReachable,
  subscribeServerReachable,
} from "./reachability.ts";
import { captureApiRequestContext } from "./request-context.ts";
import { rpc } from "./rpc.ts";
import { duringPasswordChange, subscribeSessionRejected } from "./session-rejection.ts";

const refusal = (status: number, body: object = {}, headers: Record<string, string> = {}) =>
  json(body, { status, headers });
const noChats = { current: { bots: [], groups: [], botSections: [] }, spaces: [] };
const spaceOf = ({ headers }: SentRequest) => headers.get("x-tovela-space-id");
const failureOf = (call: Promise<unknown>) =>
  call.then(
    () => undefined,
    (error: unknown) => error,
  );

beforeEach(async () => {
  await saveApiBase("agents.example");
  await saveSessionToken("mine");
  await clearSpace();
  noteServerReachable(true);
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test("a call carries who asks, from where, and what", async () => {
  configureClientBuild({ headers: () => ({ "x-build": "7" }), onUpdateRequired() {} });
  await selectSpace("here");
  const sent = answerRequests(() => json(noChats));
  await rpc("spaces/list");
  const ofTheDeployment: string = "platform/anything";
  await rpc(ofTheDeployment, { a: 1 });
  expect(sent.map(({ url, body }) => [url, body])).toEqual([
    ["https://agents.example/rpc/spaces/list", { json: {} }],
    ["https://agents.example/rpc/platform/anything", { json: { a: 1 } }],
  ]);
  const { headers } = sent[0]!;
  expect(headers.get("authorization")).toBe("Bearer mine");
  expect(headers.get("x-build")).toBe("7");
  expect(headers.get("x-request-id")).not.toBe(sent[1]!.headers.get("x-request-id"));
  expect(sent.map(spaceOf)).toEqual(["here", null]);
});

test("a refusal brings all that the server said", async () => {
  const body = { message: "Name taken", code: "TAKEN", data: { by: "you" } };
  answerRequests(() => refusal(429, body, { "retry-after": "30" }));
  const error = await failureOf(rpc("me"));
  expect(error).toBeInstanceOf(HttpError);
  expect(error).toMatchObject({
    message: "Name taken",
    status: 429,
    code: "TAKEN",
    retryAfterMs: 30_000,
    data: { by: "you" },
  });
});

test.for([
  [() => new Response("<html>", { status: 500 }), 500],
  [() => new Response("<html>"), undefined],
  [() => new Response("{}", { headers: { "content-length": "16777217" } }), undefined],
] as const)("a reply that can't be read has a text for people", async ([reply, status]) => {
  answerRequests(reply);
  const error = await failureOf(rpc("me"));
  expect(error).toMatchObject({ message: "Something went wrong. Try again." });
  expect(error instanceof HttpError ? error.status : undefined).toBe(status);
});

test("a poll that brings the same chats brings the same object, until the language changes", async () => {
  const nameless = { id: "b", name: "__bot_1__" };
  const current = { id: "s", name: "Home", groups: [], botSections: [] };
  let bots = [nameless];
  answerRequests(() => json({ current: { ...current, bots }, spaces: [] }));
  const first = await rpc("spaces/list");
  expect(await rpc("spaces/list")).toBe(first);
  bots = [nameless, nameless];
  const second = await rpc("spaces/list");
  expect(second.current.bots).toHaveLength(2);
  await setUiLocale("de");
  expect(await rpc("spaces/list")).not.toBe(second);
  resetI18n();
});

test("every answer tells whether the server can be reached", async () => {
  const seen: boolean[] = [];
  const stop = subscribeServerReachable(() => void seen.push(isServerReachable()));
  for (const status of [503, 502, 200, 404]) {
    answerRequests(() => refusal(status));
    await failureOf(rpc("me"));
  }
  answerRequests(() => Promise.reject(new TypeError("Failed to fetch")));
  expect(await failureOf(rpc("me"))).toMatchObject({ message: "Could not reach the server" });
  stop();
  expect(seen).toEqual([false, true, false]);
});

test("an answer that breaks off is a lost connection, whatever the device calls it", async () => {
  const cause = new Error("Software caused connection abort");
  const body = new ReadableStream({
    start(controller) {
      controller.enqueue(new TextEncoder().encode('{"json":'));
      setTimeout(() => controller.error(cause));
    },
  });
  answerRequests(() => new Response(body));
  expect(await failureOf(rpc("me"))).toMatchObject({ message: "Could not reach the server" });
  expect(isServerReachable()).toBe(false);
});

test("a call ends in time, or when its caller leaves", async () => {
  vi.useFakeTimers();
  const sent = answerRequests(noAnswer);
  const late = failureOf(rpc("me"));
  const patient = failureOf(rpc("me", {}, { timeoutMs: 85_000 }));
  const controller = new AbortController();
  const left = failureOf(rpc("me", {}, { signal: controller.signal }));
  await vi.advanceTimersByTimeAsync(0);
  controller.abort(new Error("Closed"));
  expect(await left).toEqual(new Error("Closed"));
  expect(isServerReachable()).toBe(true);

  await vi.advanceTimersByTimeAsync(8000);
  expect(await late).toMatchObject({ name: "TimeoutError", message: "Request timed out" });
  expect(isServerReachable()).toBe(false);
  await vi.advanceTimersByTimeAsync(77_000);
  expect(await patient).toMatchObject({ name: "TimeoutError" });

  await failureOf(rpc("me", {}, { signal: controller.signal }));
  expect(sent).toHaveLength(3);
});

test("an answer for someone who has left changes nothing", async () => {
  const reply = Promise.withResolvers<Response>();
  const sent = answerRequests(() => reply.promise);
  const call = failureOf(rpc("me"));
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  await clearSessionToken();
  reply.resolve(refusal(503));
  await call;
  expect(isServerReachable()).toBe(true);
});

test("a server that no longer knows the session leads to the sign-in", async () => {
  const rejected = vi.fn<() => void>();
  const stop = subscribeSessionRejected(rejected);
  answerRequests(() => refusal(401, { message: "Sign in again" }));

  const requestContext = await captureApiRequestContext();
  await failureOf(rpc("threads/get", { botId: "b" }, { requestContext }));
  await duringPasswordChange(() => failureOf(rpc("threads/get", { botId: "b" })));
  expect(await loadSessionToken()).toBe("mine");

  expect(await failureOf(rpc("threads/get", { botId: "b" }))).toMatchObject({ status: 401 });
  expect(await loadSessionToken()).toBe("");
  expect(rejected).toHaveBeenCalledOnce();
  stop();
});

test("the refusal of a session that is being replaced says nothing about its space", async () => {
  await selectSpace("here");
  const { promise: replaced, resolve } = Promise.withResolvers<void>();
  const sent = answerRequests(() => replaced.then(() => refusal(401)));
  const late = failureOf(rpc("bots/list"));
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  await renewSessionTokenIfCurrent(currentSessionGeneration(), "new");
  resolve();
  expect(await late).toMatchObject({ status: 401 });
  await duringPasswordChange(() => failureOf(rpc("bots/list")));
  expect(sent.map(spaceOf)).toEqual(["here", "here"]);
});

test("a context holds for one session alone", async () => {
  const sent = answerRequests(() => json([]));
  const requestContext = await captureApiRequestContext("there");
  await rpc("bots/list", {}, { requestContext });
  await saveSessionToken("another");
  await expect(rpc("bots/list", {}, { requestContext })).rejects.toThrow("Something went wrong");
  expect(sent.map(spaceOf)).toEqual(["there"]);
});

test("a call goes to the space that was selected when it was made", async () => {
  await selectSpace("here");
  const sent = answerRequests(() => json([]));
  const { promise: slow, resolve } = Promise.withResolvers<string>();
  const read = vi.spyOn(secureStore, "read").mockReturnValueOnce(slow);
  const call = rpc("bots/list");
  await vi.waitFor(() => expect(read).toHaveBeenCalled());
  setSelectedSpace("there");
  resolve("mine");
  await call;
  expect(sent.map(spaceOf)).toEqual(["here"]);
});

test("a token stays with its server when another one is chosen while a call starts", async () => {
  const sent = answerRequests(() => json({}));
  const { promise: slow, resolve } = Promise.withResolvers<string>();
  const read = vi.spyOn(secureStore, "read").mockReturnValueOnce(slow);
  const call = failureOf(rpc("me"));
  await vi.waitFor(() => expect(read).toHaveBeenCalled());
  setCachedApiBase("https://other.example");
  resolve("mine");
  expect(await call).toEqual(new Error("The server changed while starting the request"));
  expect(sent).toEqual([]);
});

test("a space that is gone is given up when the session still holds", async () => {
  await selectSpace("gone");
  const me = { userId: "u", spaceId: "home" };
  const sent = answerRequests((request) => (spaceOf(request) ? refusal(401) : json(me)));
  expect(await rpc("me")).toMatchObject(me);
  expect(sent.map(spaceOf)).toEqual(["gone", null, null]);
  expect(selectedSpaceId()).toBeNull();
  expect(localStorage.getItem("secure.velmorix.space_id")).toBeNull();
  expect(await loadVerifiedIntegrationsScope()).toMatchObject({ ...me, selectionId: null });
});

test("calls that are refused for the same space share its recovery, however late", async () => {
  await selectSpace("gone");
  const late = Promise.withResolvers<Response>();
  answerRequests((request) => {
    if (!spaceOf(request)) return json({ ...noChats, userId: "u", spaceId: "home" });
    return request.path === "/rpc/bots/list" ? late.promise : refusal(401);
  });
  const slow = failureOf(rpc("bots/list"));
  await Promise.all([rpc("spaces/list"), rpc("me")]);
  late.resolve(refusal(401, { message: "No such space" }));
  expect(await slow).toEqual(new Error("No such space"));
  expect(await slow).not.toHaveProperty("status");
});

test("other calls fail then with the server's words", async () => {
  await selectSpace("gone");
  const sent = answerRequests((request) =>
    spaceOf(request) ? refusal(401, { message: "No such space" }) : json(noChats),
  );
  const error = await failureOf(rpc("bots/list"));
  expect(error).toEqual(new Error("No such space"));
  expect(sent.map(({ path }) => path)).toEqual(["/rpc/bots/list", "/rpc/spaces/list"]);
});

test.each(["me", "spaces/list", "bots/list"] as const)(
  "a space that the server still lists stays selected when %s was refused once",
  async (procedure) => {
    await selectSpace("here");
    const space = { ...noChats.current, id: "here" };
    const selected: (string | null)[] = [];
    let isRefused = false;
    const sent = answerRequests(() => {
      selected.push(selectedSpaceId());
      if (isRefused) return json({ current: space, spaces: [space], userId: "u", spaceId: "here" });
      isRefused = true;
      return refusal(401, { message: "No such space" });
    });
    const error = await failureOf(rpc(procedure));
    expect(error).toEqual(procedure === "bots/list" ? new Error("No such space") : undefined);
    expect(spaceOf(sent.at(-1)!)).toBe(procedure === "bots/list" ? null : "here");
    expect([...selected, selectedSpaceId()]).toEqual(Array(sent.length + 1).fill("here"));
    isRefused = false;
    await failureOf(rpc("bots/list")); // a later refusal asks the server anew
    expect(sent.slice(-2).map(spaceOf)).toEqual(["here", null]);
  },
);

test.each(["me", "spaces/list"] as const)(
  "%s fails without a sign that the session has ended when only the space is refused, again and again",
  async (procedure) => {
    await selectSpace("here");
    const list = { ...noChats, spaces: [{ ...noChats.current, id: "here" }] };
    answerRequests((request) =>
      spaceOf(request) ? refusal(401, { message: "Sign in again" }) : json(list),
    );
    const error = await failureOf(rpc(procedure));
    expect(error).toEqual(new Error("The server had a problem. Try again in a moment."));
    expect(error).not.toHaveProperty("status");
    expect([selectedSpaceId(), await loadSessionToken()]).toEqual(["here", "mine"]);

    answerRequests(() => refusal(401)); // now the session has ended
    await failureOf(rpc(procedure));
    expect(await loadSessionToken()).toBe("");
  },
);

test("a space stays selected when the server can't be asked about it", async () => {
  await selectSpace("here");
  answerRequests((request) => refusal(spaceOf(request) ? 401 : 500));
  expect(await failureOf(rpc("bots/list"))).toMatchObject({ status: 500 });
  expect(selectedSpaceId()).toBe("here");
});

test("a server that wants a newer client says so by its status alone", async () => {
  const onUpdateRequired = vi.fn<() => void>();
  configureClientBuild({ headers: () => ({}), onUpdateRequired });
  answerRequests(() => refusal(400, { code: "CLIENT_UPDATE_REQUIRED" }));
  await failureOf(rpc("me"));
  expect(onUpdateRequired).not.toHaveBeenCalled();
  answerRequests(() => refusal(426));
  expect(await failureOf(rpc("me"))).toMatchObject({ status: 426 });
  expect(onUpdateRequired).toHaveBeenCalledOnce();
});

test("a server without questions about AI data gets no messages", async () => {
  const sent = answerRequests(() => refusal(404));
  await expect(rpc("threads/send", { botId: "b", text: "hi" })).rejects.toThrow(
    "Update your server to use AI data sharing in this mobile version.",
  );
  expect(sent.map(({ path }) => path)).toEqual(["/rpc/aiConsent/status"]);
});
