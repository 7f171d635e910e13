import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type ServerOptions, startServer } from "#service/server.ts";

export type TestServer = Awaited<ReturnType<typeof startTestServer>>;

const post = (address: string, body: object) =>
  fetch(address, { method: "POST", body: JSON.stringify(body) });

/** An empty server on a free port, with faults to order. It can go away and come back. */
export async function startTestServer(options: ServerOptions) {
  const folder = mkdtempSync(join(tmpdir(), "service-"));
  const mails: { to: string; subject: string; text: string }[] = [];
  const open = (port: number) =>
    startServer({
      port,
      faults: true,
      file: join(folder, "service.sqlite"),
      mail: (to, subject, text) => void mails.push({ to, subject, text }),
      ...options,
    });

  let running: Awaited<ReturnType<typeof startServer>> | undefined = await open(0);
  const { url } = running;
  async function stop() {
    const server = running;
    running = undefined;
    await server?.close();
  }

  return {
    url,
    /** The server keeps its data here, and a test may do so too. */
    folder,
    mails,
    /** Signs in with a code from a mail, and returns the session's token. Who is new gets an account. */
    async signIn(email: string): Promise<string> {
      await post(`${url}/api/auth/email-otp/send-verification-otp`, { email });
      const otp = mails.at(-1)?.text;
      const reply = await post(`${url}/api/auth/sign-in/email-otp`, { email, otp });
      return reply.headers.get("set-auth-token") ?? "";
    },
    stop,
    /** After `stop`: at the same address, with all that it knew. */
    async start() {
      running = await open(Number(new URL(url).port));
    },
    /** With all that it knew. */
    async remove() {
      await stop();
      rmSync(folder, { recursive: true });
    },
  };
}
