/*
 * Tests how an account is opened, entered, changed, left and deleted, mostly against a running
 * service whose mails supply the codes. Where the form or the timing of an answer matters, a test
 * gives the answers itself, holds one back or makes the device's store fail. Many checks end with
 * the stored token or the selected space, because an answer that comes late must not change what
 * belongs to another session.
 */
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { notifications } from "#platform/device/notifications.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import { appInfo } from "#platform/runtime/app-info.ts";
import { answerRequests, json, noAnswer } from "#tests/network.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { rpc } from "../api/rpc.ts";
import { knownMe } from "../session/known-me.ts";
import { loadSessionToken, saveSessionToken } from "../session/session.ts";
import { selectedSpaceId, selectSpace } from "../session/space.ts";
import {
  changePassword,
  confirmIdentity,
  deleteAccount,
  fetchAccountSecurity,
  PasswordChangedError,
  requestIdentityCode,
  updateAccountName,
} from "./account.ts";
import { saveApiBase } from "./server-change.ts";
import {
  passwordResetCapabilities,
  sendSignInCode,
  signIn,
  signInWithCode,
  signUp,
} from "./sign-in.ts";
import { signOut } from "./sign-out.ts";

const email = "ada@example.com";

const service = serviceForEachTest({ upTo: "server" });

/**
 * Six digits from the newest mail, or an empty text if there are none.
 */
const lastCode = () => /\d{6}/.exec(service.mails.at(-1)?.text ?? "")?.[0] ?? "";

// A replaced fetch or a spy left in place would reach into the next test.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test("sign up, come back with the password, leave", async () => {
  expect(await passwordResetCapabilities()).toMatchObject({ passwordAuth: true });
  expect(await signUp(email, "correct horse", "Ada")).toEqual({ verificationRequired: false });
  await updateAccountName(" Ada L. ");
  const me = await rpc("me");
  expect(me).toMatchObject({ email, name: "Ada L." });
  // Gives the check after signing out a selected space to find cleared.
  await selectSpace(me.spaceId);

  await signOut();
  expect([await loadSessionToken(), selectedSpaceId()]).toEqual(["", null]);
  await expect(signIn(email, "wrong horse")).rejects.toThrow("Wrong email or password");
  await signIn(email, "correct horse");
  expect((await rpc("me")).userId).toBe(me.userId);
});

test("an answer that was on its way doesn't bring the old name back", async () => {
  await saveSessionToken("mine");
  const ada = { userId: "u", spaceId: "home", name: "Ada" };
  const late = Promise.withResolvers<Response>();
  // The first request for the person is answered at once and makes the name known. The second
  // stays open until it is resolved below, after the rename, with the old name.
  const answers = [json(ada), late.promise];
  answerRequests(({ path }) => (path === "/rpc/me" ? answers.shift()! : json({ status: true })));
  await rpc("me");
  const asking = rpc("me");
  await updateAccountName("Ada L.");
  late.resolve(json(ada));
  await asking;
  expect(knownMe()?.name).toBe("Ada L.");
});

test("a code from an e-mail signs in and confirms who someone is", async () => {
  await sendSignInCode(email);
  const code = lastCode();
  // The wrong code must not happen to be the right one: if the mail says 000000, a 1 is sent
  // instead. The right code still has to work after this failed try.
  await expect(signInWithCode(email, code === "000000" ? "1" : "000000")).rejects.toThrow(
    "Invalid code",
  );
  await signInWithCode(email, code, "Ada");
  expect(await fetchAccountSecurity()).toMatchObject({ hasPassword: false });
  // This sends another mail, so the code has to be read anew.
  await requestIdentityCode();
  await expect(confirmIdentity({ code: lastCode() })).resolves.toBeUndefined();
});

test("a new password keeps this device signed in", async () => {
  await signUp(email, "correct horse", "Ada");
  const old = await loadSessionToken();
  await expect(changePassword("wrong horse", "battery staple")).rejects.toThrow("Wrong password");
  await changePassword("correct horse", "battery staple");
  // The session is replaced and not merely kept. The request after it shows that the server
  // accepts the new token.
  expect(await loadSessionToken()).not.toBe(old);
  expect(await rpc("me")).toMatchObject({ email });
});

test("a session that can't be stored after a new password is told apart from a refusal", async () => {
  await signUp(email, "correct horse", "Ada");
  // Only the write on the device fails; by then the server has taken the new password.
  vi.spyOn(secureStore, "write").mockRejectedValue(new Error("Full"));
  await expect(changePassword("correct horse", "battery staple")).rejects.toBeInstanceOf(
    PasswordChangedError,
  );
  // Requests still go through, so this error doesn't mean that the person is signed out.
  expect(await rpc("me")).toMatchObject({ email });
});

test("no session is taken to a server that it isn't for", async () => {
  await signUp(email, "correct horse", "Ada");
  await signOut();
  await service.fault({ procedure: "sign-in/email", held: true });
  // The error is turned into its text right here, so the rejection is already handled while the
  // test goes on with other steps.
  const signingIn = signIn(email, "correct horse").catch((error: Error) => error.message);
  // Server and space change while the sign-in is still unanswered. Its session belongs to the
  // server before, so no token may be stored, and the space chosen since has to stay.
  await saveApiBase("other.example");
  await selectSpace("there");
  await service.release();
  expect(await signingIn).toBe("Could not continue");
  expect([await loadSessionToken(), selectedSpaceId()]).toEqual(["", "there"]);
});

test("signing out works without the server", async () => {
  await saveSessionToken("mine");
  answerRequests(() => Promise.reject(new TypeError("Failed to fetch")));
  await signOut();
  expect(await loadSessionToken()).toBe("");
});

test("signing out waits once for a server that doesn't answer, and still tells it", async () => {
  await saveSessionToken("mine");
  const sent = answerRequests(noAnswer);
  // With fake timers the wait costs no real time. The real ones come back even if the test fails.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const leaving = signOut();
  // The fake clock moves on by 8.1 seconds and then stands still. If signing out waited any
  // longer, it would never finish and the test would time out.
  await vi.advanceTimersByTimeAsync(8100);
  expect(await leaving).toBe(true);
  const ended = sent.find(({ path }) => path === "/api/auth/sign-out");
  // The request has to carry the old token, although the device ends up without it.
  expect(ended?.headers.get("authorization")).toBe("Bearer mine");
  expect(await loadSessionToken()).toBe("");
});

test.each([
  ["sign-out", () => signOut()],
  ["delete-user", () => deleteAccount("correct horse")],
])("a late answer to %s leaves the next person signed in", async (procedure, leave) => {
  await signUp(email, "correct horse", "Ada");
  const held = Promise.withResolvers<void>();
  const { fetch } = globalThis;
  // The request itself goes through at once and only its answer is held back. So the server has
  // already ended the session while the app still waits to hear of it.
  vi.stubGlobal("fetch", async (url: string, init: RequestInit) => {
    const reply = await fetch(url, init);
    if (url.endsWith(procedure)) await held.promise;
    return reply;
  });
  const leaving = leave();
  // Each try sends a request with the old token, until the server's refusal makes the app drop it.
  // Only then can the next person sign in.
  await vi.waitFor(async () => {
    await rpc("me").catch(() => {}); // until the server no longer knows the session
    expect(await loadSessionToken()).toBe("");
  });
  await signUp("eve@example.com", "correct horse", "Eve");
  held.resolve();
  // False says that the session had ended before the answer came. Clearing the session at this
  // point would sign out the second person.
  expect(await leaving).toBe(false);
  expect(await rpc("me")).toMatchObject({ name: "Eve" });
});

test("an account that could not be deleted goes on getting notifications", async () => {
  await signUp(email, "correct horse", "Ada");
  // Permission, token and project are supplied so that the device can register for notifications.
  vi.spyOn(notifications, "permission").mockResolvedValue("granted");
  vi.spyOn(notifications, "pushToken").mockResolvedValue("device-token");
  vi.spyOn(appInfo, "pushProjectId", "get").mockReturnValue("project");
  const sent = answerRequests(({ path }) =>
    path.endsWith("delete-user")
      ? Response.json({ message: "Wrong password" }, { status: 400 })
      : json({ ok: true }),
  );
  await expect(deleteAccount("wrong horse")).rejects.toThrow("Wrong password");
  // The registration is started without being awaited by deleteAccount, so it may come after the
  // error and has to be waited for.
  await vi.waitFor(() =>
    expect(sent.at(-1)).toMatchObject({
      path: "/rpc/notifications/registerPush",
      body: { json: { token: "device-token" } },
    }),
  );

  // From here on requests reach the service again, and the account is really deleted.
  vi.unstubAllGlobals();
  await deleteAccount("correct horse");
  await expect(signIn(email, "correct horse")).rejects.toThrow("Wrong email or password");
});

// Each reply stands beside what signUp makes of it, either its verificationRequired or the text of
// its error. The first has a token in the header but null in the body, and counts as still to be
// verified. None of them may leave a token on the device.
test.for([
  [() => Response.json({ token: null }, { headers: { "set-auth-token": "early" } }), true],
  [() => Response.json({}), "Sign-up did not return a session"],
  [() => new Response("<html>"), "The server had a problem. Try again in a moment."],
  [() => new Response("", { status: 429 }), "Too many attempts. Try again in a few minutes."],
] as const)("other replies to a sign-up: %s", async ([reply, expected]) => {
  answerRequests(reply);
  const outcome = await signUp(email, "correct horse", "Ada").then(
    ({ verificationRequired }) => verificationRequired,
    (error: Error) => error.message,
  );
  expect(outcome).toBe(expected);
  expect(await loadSessionToken()).toBe("");
});

// 81 characters are one too many, and the other two leave nothing that could be shown as a name.
test.for(["x".repeat(81), "  ", "?!"])("the name %j is refused without a request", async (name) => {
  const sent = answerRequests(() => json({}));
  await expect(updateAccountName(name)).rejects.toThrow("Could not update name");
  expect(sent).toEqual([]);
});
