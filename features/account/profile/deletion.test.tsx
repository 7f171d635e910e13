import { get } from "node:http";
import { act, renderHook } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { fetchAccountSecurity } from "#client/account/account.ts";
import { postAuth } from "#client/account/auth-request.ts";
import { signIn } from "#client/account/sign-in.ts";
import { subscribeSessionRejected } from "#client/api/session-rejection.ts";
import { loadSessionToken, saveSessionToken } from "#client/session/session.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { stack } from "#tests/router.ts";
import { person, serviceForEachTest } from "#tests/service.ts";
import { leadToSignIn } from "#ui/frame/sign-in-routes.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { useAccountDeletion } from "./use-account-deletion.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));

const service = serviceForEachTest({ upTo: "session", sso: true });

function useScreen() {
  const action = useAction();
  const security = useLoad(fetchAccountSecurity, { enabled: false });
  return {
    ...useAccountDeletion({ security, action, isBusy: action.isBusy }),
    error: action.error,
  };
}

/** Walks the single sign-on by hand: the test's browser hides the cookie that carries its state. */
async function signOn(): Promise<string> {
  const start = await postAuth({ apiBase: service.url }, "sign-in/social", {
    callbackURL: "tovela://sign-in",
  });
  const authorizationURL = String(asRecord(start.body)["url"]);
  const oauthState = new URL(authorizationURL).searchParams.get("state") ?? "";
  const query = new URLSearchParams({ authorizationURL, oauthState });
  const callback = await new Promise<string>((resolve) => {
    get(`${service.url}/api/auth/expo-authorization-proxy?${query}`, (reply) =>
      resolve(reply.resume().headers.location ?? ""),
    );
  });
  return /session_token=([^;]+)/.exec(decodeURIComponent(callback))?.[1] ?? "";
}

async function openForm() {
  const { result } = renderHook(useScreen);
  await act(() => result.current.requestDeletion());
  return result;
}

test("only the right password deletes an account, and all ways then lead to the sign-up", async () => {
  const screen = await openForm();
  expect(screen.current.canDelete).toBe(false);
  act(() => screen.current.type("wrong"));
  await act(() => screen.current.handleDeletion());
  expect(screen.current).toMatchObject({ error: "Wrong password", form: { input: "wrong" } });
  expect(stack.steps).toEqual([]);
  act(() => screen.current.close());
  expect(screen.current.error).toBeUndefined();

  await act(() => screen.current.requestDeletion());
  act(() => screen.current.type(person.password));
  await act(() => screen.current.handleDeletion());
  leadToSignIn();
  const shown = stack.steps.filter(([way]) => way === "replace").map(([, route]) => route);
  expect(shown).toEqual(["/sign-in", "/sign-in"]);
  await expect(signIn(person.email, person.password)).rejects.toThrow("Wrong email or password");
});

test("an account is gone also when the answer to its deletion was lost", async () => {
  const screen = await openForm();
  await service.fault({ procedure: "delete-user", lost: true });
  await service.fault({ procedure: "me", status: 503 });
  act(() => screen.current.type(person.password));
  await act(() => screen.current.handleDeletion());
  expect(screen.current.error).toBeDefined();
  const ended = vi.fn();
  onTestFinished(subscribeSessionRejected(ended));
  await act(() => screen.current.handleDeletion());
  expect([screen.current.error, ended.mock.calls]).toEqual([undefined, [[]]]);
  leadToSignIn();
  expect(stack.steps.at(-1)).toEqual(["replace", "/sign-in"]);
});

test("the form stays closed when the server can't say which proof it takes", async () => {
  await service.fault({ procedure: "account-security", status: 500 });
  const screen = await openForm();
  expect(screen.current).toMatchObject({
    form: undefined,
    error: "Could not load sign-in options",
  });
});

test("a fresh single sign-on is proof enough, and a blank code is not sent along", async () => {
  await saveSessionToken(await signOn());
  const screen = await openForm();
  await act(() => screen.current.sendCode());
  act(() => screen.current.type("  "));
  const sent = vi.spyOn(globalThis, "fetch");
  await act(() => screen.current.handleDeletion());
  const call = sent.mock.calls.find(([url]) => url === `${service.url}/api/auth/delete-user`);
  expect(call?.[1]?.body).toBe("{}");
  expect(await loadSessionToken()).toBe("");
});
