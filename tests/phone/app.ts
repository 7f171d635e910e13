import { setTimeout as sleep } from "node:timers/promises";
import { onTestFinished } from "vitest";
import { type Fault, orderFault, releaseHeld } from "#service/faults.ts";
import { type ServerOptions, startServer } from "#service/server.ts";
import type { Setup } from "./device.ts";
import { newStorage, type Phone, switchOn } from "./phone.ts";
import { isField, isNamed, textOf } from "./screen.ts";

type Options = Partial<Setup> & { server?: ServerOptions };

/** A server of the test's own: empty, on a free port, gone afterwards. */
export async function testServer(options?: ServerOptions) {
  const mails: string[] = [];
  const { url, close } = await startServer({
    pace: 0.05,
    faults: true,
    mail: (_to, _subject, text) => void mails.push(text),
    ...options,
  });
  onTestFinished(close);
  return {
    url,
    mails,
    fault: (order: Fault) => orderFault(url, order),
    release: () => releaseHeld(url),
  };
}

/** The app's first start. */
export async function signedOut({ server: serverOptions, ...setup }: Options = {}) {
  const server = await testServer(serverOptions);
  const phone = switchOn({ storage: newStorage({ "velmorix.api_base": server.url }), ...setup });
  return { phone, server };
}

/** Signs in with a code from a mail. Who is new gets an account. */
export async function signInByCode(
  phone: Phone,
  { mails }: { mails: string[] },
  email = "ada@example.com",
) {
  const earlier = mails.length;
  await phone.type("Email", email);
  await phone.press("Continue");
  await phone.type("Code", await phone.until("a mail", () => mails[earlier]));
}

/** Somebody new, who sees home. */
export async function signedIn(options?: Options) {
  const { phone, server } = await signedOut(options);
  await signInByCode(phone, server);
  if (options?.server?.managed) {
    // A managed deployment asks its questions first.
    await phone.sees("How will you use Velmorix?");
    await phone.press("Continue");
  }
  await phone.sees(/^Ada/);
  return { phone, server };
}

/** Somebody new in the chat with Ada, who has answered a first message. */
export async function inChat(options?: Options) {
  const { phone, server } = await signedIn(options);
  await phone.press(/^Ada/);
  await send(phone, "hi");
  await phone.press("Allow");
  await phone.sees("Hi! Write help to see what I can do.");
  return { phone, server };
}

export async function send(phone: Phone, text: string) {
  await phone.type(/^Message/, text);
  await phone.press("Send");
  await phone.find((view) => isField(view) && isNamed(view, /^Message/) && !textOf(view));
  await sleep(700); // until then, a press where "Send" was counts as its second tap
}

export async function call(phone: Phone) {
  await phone.seesNo("Stop");
  await sleep(700); // until then, a press where "Stop" was counts as one on it
  await phone.press("Call");
}
