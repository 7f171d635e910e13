/*
 * Lets tests use a server the way an app does. `open` starts one, signs up an account and adds the
 * helpers of `caller`, which wrap input for the procedures and read event streams.
 */
import type { ProductEvent } from "#contract/messages/events.ts";
import { type ServerOptions, startServer } from "./server.ts";

export async function signUp(url: string, email: string) {
  const reply = await fetch(`${url}/api/auth/sign-up/email`, {
    method: "POST",
    body: JSON.stringify({ email, name: "Ada", password: "correct horse" }),
  });
  return reply.headers.get("set-auth-token") ?? "";
}

/**
 * Extra headers are spread last, so they can also replace the usual ones.
 */
export function caller(url: string, token: string, headers: Record<string, string> = {}) {
  const post = (procedure: string, input: object, signal?: AbortSignal) =>
    fetch(`${url}/rpc/${procedure}`, {
      method: "POST",
      headers: { "content-type": "application/json", authorization: `Bearer ${token}`, ...headers },
      body: JSON.stringify({ json: input }),
      signal: signal ?? null,
    });
  return {
    post,
    // Doesn't look at the status. Where that matters, use `post`.
    async call(procedure: string, input: object = {}) {
      const { json } = await (await post(procedure, input)).json();
      return json;
    },
    /** Reads events until one of this type has come. */
    async follow(target: object, until: ProductEvent["type"]) {
      const reading = new AbortController();
      const reply = await post("threads/subscribe", target, reading.signal);
      const events: ProductEvent[] = [];
      let text = "";
      for await (const chunk of reply.body!.pipeThrough(new TextDecoderStream())) {
        text += chunk;
        const frames = text.split("\n\n");
        // A chunk can end within a frame. The piece after the last blank line waits for the next
        // chunk: "a\n\nb" yields the frame "a" and keeps "b".
        text = frames.pop() ?? "";
        for (const frame of frames) {
          const data = frame.split("\n").find((line) => line.startsWith("data: "));
          if (data) events.push(JSON.parse(data.slice("data: ".length)).json);
          if (events.at(-1)?.type === until) {
            // Closes the stream on the server's side too. Later events of the same chunk are not
            // returned.
            reading.abort();
            return events;
          }
        }
      }
      throw new Error(`The stream ended before "${until}"`);
    },
  };
}

export async function open(options: ServerOptions = {}) {
  const server = await startServer(options);
  const token = await signUp(server.url, "ada@example.com");
  return { server, token, ...caller(server.url, token) };
}
