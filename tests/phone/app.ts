import { onTestFinished } from "vitest";
import { type Fault, orderFault } from "#service/faults.ts";
import { type ServerOptions, startServer } from "#service/server.ts";
import type { Setup } from "./device.ts";
import { newStorage, type Phone, switchOn } from "./phone.ts";

type Options = Partial<Setup> & { server?: ServerOptions };

/** The app's first start, with a server of the test's own: empty, and gone afterwards. */
export async function signedOut({ server: serverOptions, ...setup }: Options = {}) {
  const mails: string[] = [];
  const { url, close } = await startServer({
    pace: 0.05,
    faults: true,
    mail: (_to, _subject, text) => void mails.push(text),
    ...serverOptions,
  });
  onTestFinished(close);
  const fault = (order: Fault) => orderFault(url, order);
  const phone = switchOn({ storage: newStorage({ "velmorix.api_base": url }), ...setup });
  return { phone, server: { url, mails, fault } };
}

/** Somebody new, who has signed in with a code from a mail and sees home. */
export async function signedIn(options?: Options) {
  const { phone, server } = await signedOut(options);
  await phone.type("Email", "ada@example.com");
  await phone.press("Continue");
  await phone.type("Code", await phone.until("a mail", () => server.mails[0]));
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
}
