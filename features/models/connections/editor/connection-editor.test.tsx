/*
 * Drives the connection editor without rendering a screen. A test opens a visit, acts through the
 * editor's methods, and then looks at the editor's state, at the connections that the service
 * holds and at the steps taken in navigation. Many tests leave while a request is still running,
 * because what an answer may do depends on whether its visit has ended. To leave in mid-request,
 * they start the call, keep its promise, leave, and only then await it.
 */
import { waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { alerts } from "#tests/alerts.ts";
import { watchCalls } from "#tests/network.ts";
import { answerNext } from "#tests/next-answer.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { createConnectionEditor } from "./connection-editor.ts";
import type { ModelConnectionRequest } from "./connection-requests.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));
// Opening an address does nothing here, so a sign-in starts without a browser.
vi.mock("#platform/device/links.ts", () => ({ openAddress: async () => {} }));

const service = serviceForEachTest();

/**
 * Begins a visit as the screen does on gaining focus, and returns once loading is over. The visit
 * is also left when the test finishes, so `leave` runs twice in tests that call it themselves.
 */
async function open(provider: string, more?: Partial<ModelConnectionRequest>) {
  stack.path = "/model-connection";
  const editor = createConnectionEditor({ provider, credentialId: null, ...more });
  const leave = editor.enter();
  onTestFinished(leave);
  await waitFor(() => expect(editor.read().isLoading).toBe(false));
  return { ...editor, leave };
}

const connectionsTo = async (provider: string) =>
  (await rpc("models/credentials")).filter((each) => each.provider === provider);

const check = (loginId: string) => rpc("models/completeOAuth", { loginId });
/**
 * The question is repeated until the server no longer knows the login, since leaving doesn't wait
 * for the cancellation to arrive.
 */
const isCancelled = (loginId: string) =>
  waitFor(() => expect(check(loginId)).rejects.toMatchObject({ status: 404 }));

test("a refused key stays in its field, and an accepted one leaves it", async () => {
  const editor = await open("quayside");
  editor.edit({ apiKey: "sk-wrong-key" });
  await editor.connectKey();
  expect(editor.read()).toMatchObject({
    form: { apiKey: "sk-wrong-key" },
    feedback: { error: "API key was rejected by the provider." },
  });
  editor.edit({ apiKey: "sk-right-key" });
  await editor.connectKey();
  expect(editor.read()).toMatchObject({ form: { apiKey: "" }, feedback: { notice: "Saved." } });
  // Without an `onConnected`, a save leaves the person on the screen.
  expect(stack.steps).toEqual([]);
});

test("after a continuation that failed, a second save makes no second connection", async () => {
  // The first continuation fails after the connection has been made, and the second names the
  // screen to go to.
  const onConnected = vi.fn().mockRejectedValueOnce(new Error()).mockResolvedValue("/models");
  const editor = await open("quayside", { onConnected });
  editor.edit({ apiKey: "sk-first-key" });
  await editor.connectKey();
  // The error has no message of its own, so the fallback is shown.
  expect(editor.read().feedback.error).toBe("Could not connect this provider");
  editor.edit({ apiKey: "sk-second-key" });
  await editor.connectKey();
  expect(await connectionsTo("quayside")).toHaveLength(1);
  expect(stack.steps).toEqual([["replace", "/models"]]);
});

test.each([false, true])(
  "after a lost answer another try makes no second connection",
  async (isLater) => {
    let editor = await open("quayside");
    // The server makes the connection, but its answer never arrives, so the editor has no id for
    // it.
    await service.fault({ procedure: "models/connect", lost: true });
    editor.edit({ apiKey: "sk-first-key" });
    const connecting = editor.connectKey();
    // In the second case the person leaves before the answer is lost, and a new editor has to
    // carry on.
    if (isLater) editor.leave();
    await connecting;
    if (isLater) editor = await open("quayside");
    expect(editor.read().form.apiKey).toBe("sk-first-key");
    await editor.connectKey();
    expect(editor.read().feedback).toMatchObject({ notice: "Saved." });
    // The only connection is the one whose id the editor has taken over.
    expect(await connectionsTo("quayside")).toMatchObject([{ id: editor.read().credentialId }]);
  },
);

test("a connect or a disconnect that ends after the person has left closes no other screen", async () => {
  const editor = await open("quayside", { onConnected: async () => undefined });
  editor.edit({ apiKey: "sk-right-key" });
  const connecting = editor.connectKey();
  editor.leave();
  await connecting;

  const [made] = await connectionsTo("quayside");
  const again = await open("quayside", { credentialId: made!.id });
  const disconnecting = again.disconnectCredential();
  again.leave();
  await disconnecting;
  // The disconnect did go through, and neither call moved the navigation.
  expect([await connectionsTo("quayside"), stack.steps]).toEqual([[], []]);
});

test("a failure reaches whoever has left, and that of an earlier visit's load nobody", async () => {
  const editor = await open("quayside");
  await service.fault({ procedure: "models/connect", status: 403, message: "Not today" });
  editor.edit({ apiKey: "sk-right-key" });
  const connecting = editor.connectKey();
  editor.leave();
  await connecting;
  // Nobody is there to see feedback on the screen, so the failure comes as an alert.
  expect(alerts).toMatchObject([
    { title: "Could not connect this provider", message: "Not today" },
  ]);
  // The kept form is handed out once: the next editor gets the key back, and the one after it
  // starts empty.
  expect((await open("quayside")).read().form.apiKey).toBe("sk-right-key");
  expect((await open("quayside")).read().form.apiKey).toBe("");

  const answer = Promise.withResolvers();
  // Holds back the answer to the next load until the test settles the promise.
  const isAsked = answerNext("models/credentials", answer.promise);
  const leaveAgain = editor.enter();
  await isAsked;
  leaveAgain();
  // A second visit begins while the first one's load is still waiting, so the rejection below
  // belongs to a visit that is over.
  onTestFinished(editor.enter());
  answer.reject(new Error("Offline"));
  await waitFor(() => expect(editor.read().isLoading).toBe(false));
  expect(editor.read().feedback.error).toBeUndefined();
});

test("a server keeps its key and headers through a save, and loses them with its address", async () => {
  const editor = await open("openai-compatible");
  editor.setBaseUrl("http://box:8000");
  editor.edit({ apiKey: "sk-box", headerRows: [{ name: "X-Team", value: "secret" }] });
  await editor.probeServerModels();
  editor.enableModel("home-coder", true);
  await editor.connectKey();
  // Only a limit is edited, and the key and headers typed earlier are still held by the server
  // afterwards.
  editor.edit({ maxTokens: "100" });
  await editor.connectKey();
  expect(await connectionsTo("openai-compatible")).toMatchObject([
    { hasKey: true, headerNames: ["X-Team"], enabledModelIds: ["home-8b", "home-coder"] },
  ]);

  // A new address may be another server, so the stored secrets don't go with it, whereas the token
  // limit of 100 stays.
  editor.setBaseUrl("http://other");
  await editor.connectKey();
  const [moved] = await connectionsTo("openai-compatible");
  expect(moved).toMatchObject({ hasKey: false, maxTokens: 100, enabledModelIds: ["home-8b"] });
  expect(moved?.headerNames).toBeUndefined();
});

test("a wrong code can be mended, and a sign-in that is declined ends on both sides", async () => {
  const editor = await open("quayside");
  await editor.startSubscriptionSignIn();
  const { loginId } = editor.read().signIn!;
  editor.setPastedCode(" wrong ");
  await editor.submitOAuthCode();
  // The login survives a wrong code, which stays in its field without the outer spaces.
  expect(editor.read()).toMatchObject({
    signIn: { loginId },
    pastedCode: "wrong",
    feedback: { error: "That code was not accepted." },
  });
  editor.setPastedCode("denied");
  await editor.submitOAuthCode();
  expect(editor.read()).toMatchObject({
    signIn: null,
    isSigningIn: false,
    feedback: { error: "The sign-in was declined." },
  });
  // The server has dropped the login as well, not just the editor.
  await isCancelled(loginId);
});

test("leaving ends the polling and the login, without a word", async () => {
  const editor = await open("lantern");
  const signingIn = editor.startSubscriptionSignIn();
  await waitFor(() => expect(editor.read().signIn).not.toBeNull());
  const { loginId } = editor.read().signIn!;
  editor.leave();
  // This would hang if polling went on after the person had left.
  await signingIn;
  expect(editor.read()).toMatchObject({ signIn: null, isSigningIn: false });
  expect(editor.read().feedback.error).toBeUndefined();
  await isCancelled(loginId);
  expect(await connectionsTo("lantern")).toEqual([]);
});

test("a sign-in that begins only after the person has left shows no card", async () => {
  const editor = await open("quayside");
  // The delay lets the person leave before the server has answered with a login.
  await service.fault({ procedure: "models/beginOAuth", delay: 50 });
  const signingIn = editor.startSubscriptionSignIn();
  editor.leave();
  await signingIn;
  expect(editor.read()).toMatchObject({ signIn: null, isSigningIn: false });
});

test("a sign-in whose continuation failed is connected, and the server hears that it is over", async () => {
  const onConnected = vi.fn().mockRejectedValue(new Error());
  const editor = await open("quayside", { onConnected });
  await editor.startSubscriptionSignIn();
  const { loginId } = editor.read().signIn!;
  await rpc("models/submitOAuthCode", { loginId, code: "right" });
  // Once the server is ready, the editor's first check after submitting finds the login complete.
  while ((await check(loginId)).status !== "ready"); // else the editor's own checks take seconds
  // Watching starts only now, so that just the requests caused by submitting are counted.
  const calls = watchCalls(/^models\/cancelOAuth/);
  editor.setPastedCode("right");
  await editor.submitOAuthCode();
  expect(editor.read()).toMatchObject({
    signIn: null,
    isSigningIn: false,
    feedback: { error: "Could not finish sign-in" },
  });
  // The failed continuation takes nothing back: the connection remains.
  expect(await connectionsTo("quayside")).toHaveLength(1);
  expect(calls).toMatchObject([{ input: { loginId } }]);
});

test("a search for models that ended with a visit is not under way in the next", async () => {
  const editor = await open("openai-compatible");
  editor.setBaseUrl("http://box:8000");
  const searching = editor.probeServerModels();
  editor.leave();
  await searching;
  // With this load failing too, only the start of the visit itself can have ended the search.
  await service.fault({ procedure: "models/credentials", status: 500 });
  onTestFinished(editor.enter());
  await waitFor(() => expect(editor.read().feedback.error).toBeDefined());
  expect(editor.read().probe.probing).toBe(false);
});
