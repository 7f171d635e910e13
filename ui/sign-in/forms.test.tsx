/*
 * Runs the hooks behind the server and password forms against a service that is really started, so
 * addresses, sessions and error texts come from true replies. Each test sets the API base first,
 * acts through the hook's result and then checks the error, the stored state and whether `leave`
 * was called. `leave` stands for closing the form, so its count tells whether a form was finished
 * or left.
 */
import { act, renderHook } from "@testing-library/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { signUp } from "#client/account/sign-in.ts";
import { currentApiBase, setCachedApiBase } from "#client/session/server.ts";
import { loadSessionToken } from "#client/session/session.ts";
import { secureStore } from "#platform/device/secure-store.ts";
// oxlint-disable-next-line no-restricted-imports -- these forms are tested at the real service
import { startServer } from "#service/server.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { usePasswordChange } from "./use-password-change.ts";
import { useServerChoice } from "./use-server-choice.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));

/**
 * The service starts with nothing set up, so a test that needs an account has to sign up itself.
 */
const service = serviceForEachTest({ upTo: "nothing" });
const leave = vi.fn();

// `leave` is shared by all tests, and their exact counts hold only if it starts each one at zero.
beforeEach(() => void leave.mockClear());

// Gives `secureStore.write` its real behaviour back after the test that makes it fail.
afterEach(() => void vi.restoreAllMocks());

test("only an address where a server answers is taken", async () => {
  setCachedApiBase("http://127.0.0.1:9");
  const { result } = renderHook(() => useServerChoice(leave));
  await act(() => result.current.save());
  expect(result.current.error).toBe("Could not reach that server");
  // Editing alone clears the error, before anything is saved.
  act(() => result.current.edit("http://example.com"));
  expect(result.current.error).toBeUndefined();
  await act(() => result.current.save());
  expect(result.current.error).toBe("Public servers need https://");
  expect(leave).not.toHaveBeenCalled();

  // Plain http has to be typed: else whoever blocks the secure port would get the password.
  act(() => result.current.edit(new URL(service.url).host));
  await act(() => result.current.save());
  expect(result.current.error).toBe("Could not reach that server");

  // The spaces around the address and its path are dropped: what is stored equals `service.url`,
  // without "/somewhere".
  act(() => result.current.edit(` ${service.url}/somewhere `));
  // Two saves at the same time must end in one call of `leave`.
  await act(() => Promise.all([result.current.save(), result.current.save()]));
  expect(leave).toHaveBeenCalledTimes(1);
  expect(currentApiBase()).toBe(service.url);
});

test("cancelling while the address is checked leaves everything as it was", async () => {
  const other = await startServer();
  setCachedApiBase(service.url);
  const { result } = renderHook(() => useServerChoice(leave));
  act(() => result.current.edit(other.url));
  await act(async () => {
    const saved = result.current.save();
    // Closes while the save is still waiting for its answer. The one call of `leave` comes from
    // closing; the late answer must neither add a second nor store the other address.
    result.current.close();
    await saved;
  });
  expect(currentApiBase()).toBe(service.url);
  expect(leave).toHaveBeenCalledTimes(1);
  await other.close();
});

/**
 * The base has to be set before signing up, as the account and its session belong to that server.
 */
async function openPasswordForm() {
  setCachedApiBase(service.url);
  await signUp("ada@example.com", "correct horse", "Ada");
  return renderHook(() => usePasswordChange(leave)).result;
}

test("a new password has to be typed twice, and the old one be right", async () => {
  const form = await openPasswordForm();
  // Reads `form.current` at the time of the call, so it uses the `save` of the latest render with
  // the fields just edited.
  const save = async () => act(() => form.current.save());
  act(() => form.current.edit({ current: "wrong", next: "battery staple" }));
  // The confirmation is still empty here. Once it is filled the form can be saved, even if it
  // differs, and the mismatch is reported by saving.
  expect(form.current.isReady).toBe(false);
  act(() => form.current.edit({ confirmation: "battery" }));
  await save();
  expect(form.current.error).toBe("Passwords do not match");
  act(() => form.current.edit({ confirmation: "battery staple" }));
  await save();
  expect(form.current.error).toBe("Wrong password");
  // A refused change keeps what was typed, so only the wrong field needs correcting; after a
  // success the fields are emptied.
  expect(form.current.fields.next).toBe("battery staple");

  act(() => form.current.edit({ current: "correct horse" }));
  await save();
  expect(leave).toHaveBeenCalledTimes(1);
  expect(form.current.fields.next).toBe("");
});

test("a changed password stays changed when the device can't store the new session", async () => {
  const form = await openPasswordForm();
  const old = await loadSessionToken();
  // Every write to the device's store fails from here on, after signing up has already stored the
  // old session.
  vi.spyOn(secureStore, "write").mockRejectedValue(new Error("full"));
  const filled = {
    current: "correct horse",
    next: "battery staple",
    confirmation: "battery staple",
  };
  act(() => form.current.edit(filled));
  await act(() => form.current.save());
  expect(leave).toHaveBeenCalledTimes(1);
  expect(form.current.error).toBeUndefined();
  // The new token is in use although it could not be written, so the session goes on in memory.
  expect(await loadSessionToken()).not.toBe(old);
});
