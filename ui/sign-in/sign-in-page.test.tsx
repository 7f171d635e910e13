/*
 * Drives the sign-in page in a DOM against a running service, finding fields and buttons by label
 * and role. Calls of the openApp mock show that a sign-in went through, and the stored token shows
 * whether a session was kept. Two means change how the server behaves: service.fault delays, holds
 * or fails a procedure, and answerWith replaces answers by the end of their URL.
 */
import { act, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { setCachedApiBase } from "#client/session/server.ts";
import { loadSessionToken } from "#client/session/session.ts";
// oxlint-disable-next-line no-restricted-imports -- the way in is tested at the real service
import { startServer } from "#service/server.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { SignInPage } from "./sign-in-page.tsx";

// Vitest lifts this above the imports, so the page already gets the test router when it loads.
vi.mock("expo-router", () => import("#tests/router.ts"));

const service = serviceForEachTest({ upTo: "server" });
const openApp = vi.fn(async () => {});

// The mock is shared by the whole file, so its calls would otherwise add up from test to test.
beforeEach(() => void openApp.mockClear());

afterEach(() => void vi.unstubAllGlobals());

const open = (initialMode: "in" | "up") =>
  render(
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
      <SignInPage initialMode={initialMode} openApp={openApp} onOpenServer={() => {}} />
    </SafeAreaInsetsContext>,
  );
/**
 * Waits for the field, because the form appears only once the sign-in options have loaded. The
 * text replaces the whole value and is not added to it.
 */
const type = async (label: string, text: string) =>
  fireEvent.change(await screen.findByLabelText(label), { target: { value: text } });
const press = async (name: string) => fireEvent.click(await screen.findByRole("button", { name }));

test("signing up, then in again after a wrong password", async () => {
  open("up");
  await type("Name", "Ada");
  await type("Email", "ada@example.com");
  await type("Password", "correct horse");
  await press("Sign up");
  await waitFor(() => expect(openApp).toHaveBeenCalledTimes(1));
  expect(await loadSessionToken()).not.toBe("");

  await press("Sign in"); // the link to the other form
  // The email is not typed again, as the page keeps it from one form to the other.
  await type("Password", "wrong");
  fireEvent.keyDown(screen.getByLabelText("Password"), { key: "Enter" });
  expect((await screen.findByRole("alert")).textContent).toBe("Wrong email or password");
  expect(openApp).toHaveBeenCalledTimes(1);
  await type("Password", "correct horse");
  expect(screen.queryByRole("alert")).toBeNull();
  await press("Sign in");
  await waitFor(() => expect(openApp).toHaveBeenCalledTimes(2));
});

test("the last digit of an e-mailed code signs in, once", async () => {
  open("in");
  await type("Email", "ada@example");
  await press("Continue");
  // Looked up without waiting: the address is refused on the page, before any request.
  expect(screen.getByRole("alert").textContent).toBe("Enter a valid email");
  expect(document.activeElement).toBe(screen.getByLabelText("Email"));
  await type("Email", "ada@example.com");
  await press("Continue");
  await screen.findByRole("heading", { name: "Check your email" });
  const code = service.mails.at(-1)!.text;

  // Picks a code that is certain to be wrong, even if the mailed one happens to be 000000.
  await type("Code", code === "000000" ? "111111" : "000000");
  await screen.findByText("Invalid code");
  // Typed with a dash, as in 123-456. The sixth digit already submits, so the Enter that follows
  // must not sign in a second time.
  await type("Code", `${code.slice(0, 3)}-${code.slice(3)}`);
  fireEvent.keyDown(screen.getByLabelText("Code"), { key: "Enter" });
  await waitFor(() => expect(openApp).toHaveBeenCalledTimes(1));
});

test("asking for a new code makes no account with a password that is out of sight", async () => {
  open("up");
  await type("Email", "ada@example.com");
  // The delay leaves time to type a password while the first code is still being requested.
  await service.fault({ procedure: "email-otp/send-verification-otp", delay: 100 });
  await press("Continue");
  fireEvent.change(screen.getByLabelText("Password"), { target: { value: "half a pass" } });
  await press("Request a new code");
  await waitFor(() => expect(service.mails).toHaveLength(2));
  // Had the new request gone by the half-typed password, it would have signed up and stored a
  // token.
  expect(await loadSessionToken()).toBe("");
});

test("a new code may be typed before the server has said that it was sent", async () => {
  open("in");
  await type("Email", "ada@example.com");
  await press("Continue");
  await type("Code", "123");
  // Held back until release, so the test can type between the request and its answer.
  await service.fault({ procedure: "email-otp/send-verification-otp", held: true });
  await press("Request a new code");
  // The old digits go as soon as the new code is requested. The reply must not empty the field
  // again, or the 456 typed meanwhile would be lost.
  expect(screen.getByLabelText<HTMLInputElement>("Code").value).toBe("");
  await type("Code", "456");
  await service.release();
  await waitFor(() => expect(service.mails).toHaveLength(2));
  // The button works again once the reply has been dealt with. Looking at the code any earlier
  // would prove nothing.
  await waitFor(() =>
    expect(screen.getByRole("button", { name: "Back" }).ariaDisabled).not.toBe("true"),
  );
  expect(screen.getByLabelText<HTMLInputElement>("Code").value).toBe("456");
});

test("a mail that was on its way changes no other form, and no other address", async () => {
  /** The button takes presses again only once React's effects have run. */
  async function answer() {
    await service.release();
    await screen.findByRole("button", { name: "Continue" });
    await act(async () => {});
  }
  open("in");
  await type("Email", "bob@example.com");
  await service.fault({ procedure: "email-otp/send-verification-otp", held: true });
  await press("Continue");
  // The address changes while Bob's mail is held. The late answer must leave the form at its first
  // step, which is why "Continue" is pressed again for Ada.
  await type("Email", "ada@example.com");
  await answer();
  await press("Continue");
  await screen.findByRole("heading", { name: "Check your email" });
  expect(service.mails.map(({ to }) => to)).toEqual(["bob@example.com", "ada@example.com"]);
  await press("Back");

  // Without a status the held request succeeds, and with 503 it fails. In both cases the person is
  // already back at the sign-in form, which must show neither the mail heading nor an alert.
  for (const status of [undefined, 503]) {
    await press("Forgot password?");
    await service.fault({ procedure: "request-password-reset", held: true, status });
    await press("Send reset link");
    await press("Back to sign in");
    await answer();
    expect(screen.getByRole("heading").textContent).toBe("Sign in to Velmorix");
    expect(screen.queryByRole("alert")).toBeNull();
  }
});

test("a new server takes effect at once, and gets no session of the old one", async () => {
  // A second running server, so that signing up after the switch is tested in full. The test
  // closes it itself at the end.
  const other = await startServer();
  open("up");
  await type("Email", "ada@example.com");
  await type("Password", "correct horse");
  // The delay makes sure that the server changes between the press and the reply.
  await service.fault({ procedure: "sign-up/email", delay: 100 });
  await press("Sign up");
  act(() => setCachedApiBase(other.url));
  expect((await screen.findByRole("alert")).textContent).toBe("Could not continue");
  expect(await loadSessionToken()).toBe("");
  expect(openApp).not.toHaveBeenCalled();
  // getByRole throws when nothing matches, so this line is a check in itself.
  screen.getByRole("button", { name: `Custom server ${new URL(other.url).host}` });
  // The password typed for the old server is gone, while the email stays and is not typed again.
  expect((await screen.findByLabelText<HTMLInputElement>("Password")).value).toBe("");
  await type("Password", "correct horse");
  await press("Sign up");
  await waitFor(() => expect(openApp).toHaveBeenCalledTimes(1));
  await other.close();
});

test("a server that does not answer can be asked again", async () => {
  // The fault covers one request, so "Retry" gets a real answer without anything being reset.
  await service.fault({ procedure: "capabilities", status: 503 });
  open("in");
  await screen.findByText("Could not load sign-in options");
  expect(screen.queryByLabelText("Email")).toBeNull();
  await press("Retry");
  await screen.findByLabelText("Email");
});

/** A server with other ways to sign in than the local one. */
function answerWith(answers: Record<string, object>) {
  // Taken before the stub is set, or the stub would end up calling itself.
  const realFetch = fetch;
  const requests: unknown[] = [];
  vi.stubGlobal("fetch", async (url: string, init: RequestInit) => {
    const path = Object.keys(answers).find((each) => url.endsWith(each));
    // Only bodies sent to replaced paths are recorded. The caller gets the array at once, and it
    // fills as requests arrive.
    if (path && typeof init.body === "string") requests.push(JSON.parse(init.body));
    return path ? Response.json(answers[path]) : realFetch(url, init);
  });
  return requests;
}
const ways = { sso: null, passwordAuth: true, passwordReset: false, resetUrl: null };

test("an invited person first has to confirm their address", async () => {
  // Codes are on offer here too, but the invite rules them out for signing up, so a password is
  // asked for. The null token stands for an account without a session, which leads to the mail
  // heading and not to the app.
  const requests = answerWith({
    capabilities: { ...ways, emailCode: true, inviteRequired: true },
    "sign-up/email": { token: null },
  });
  open("up");
  await type("Email", " ada@example.com");
  await press("Sign up");
  expect(screen.getByRole("alert").textContent).toBe("Enter a password");
  await type("Password", "correct horse");
  await type("Invite code", " ABC ");
  await press("Sign up");
  await screen.findByRole("heading", { name: "Check your email" });
  // No name was typed, so "ada" comes from the address. The spaces around the address and the
  // invite code are gone as well.
  const account = { email: "ada@example.com", password: "correct horse", name: "ada" };
  expect(requests).toEqual([{ ...account, inviteCode: "ABC" }]);
  expect(openApp).not.toHaveBeenCalled();
});

test("a server with single sign-on alone says that a browser can't use it", async () => {
  const sso = { name: "Example ID", availability: "available" };
  // With neither passwords nor codes there is no form, so the page has no text field.
  answerWith({ capabilities: { ...ways, passwordAuth: false, sso } });
  open("in");
  await screen.findByText("To continue with Example ID, use the app on your phone.");
  expect(screen.getAllByRole("button")).toHaveLength(1); // it leads to the server
  expect(screen.queryByRole("textbox")).toBeNull();
});

test.for([
  { sso: null },
  { sso: { name: "Example ID", availability: "available" } }, // for which a browser has no way back
])("a server without passwords signs in with codes alone: %o", async (others) => {
  // Only the capabilities are replaced. The code is still sent and checked by the running service,
  // so its mail can be read below.
  answerWith({ capabilities: { ...ways, ...others, passwordAuth: false, emailCode: true } });
  open("in");
  await type("Email", "ada@example.com");
  expect(screen.queryByLabelText("Password")).toBeNull();
  await press("Continue");
  await screen.findByRole("heading", { name: "Check your email" });
  await type("Code", service.mails.at(-1)!.text);
  await waitFor(() => expect(openApp).toHaveBeenCalledTimes(1));
});

test("a forgotten password leads to a link by e-mail and back", async () => {
  open("in");
  await press("Forgot password?");
  expect(screen.queryByLabelText("Password")).toBeNull();
  await type("Email", "ada@example.com");
  await press("Send reset link");
  await screen.findByRole("heading", { name: "Check your email" });
  await press("Back to sign in");
  await screen.findByRole("heading", { name: "Sign in to Velmorix" });
});
