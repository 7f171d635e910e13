import { onTestFinished, vi } from "vitest";
import { withAbort } from "#shared/net/cancellation.ts";

export interface SentRequest {
  /** What follows the server's address. */
  path: string;
  url: string;
  headers: Headers;
  body: unknown;
  signal: AbortSignal | null | undefined;
}

type Answer = Response | Promise<Response>;

/** Stands in for servers whose odd replies the real service doesn't give. Returns what was sent. */
export function answerRequests(answer: (request: SentRequest) => Answer): SentRequest[] {
  const sent: SentRequest[] = [];
  vi.stubGlobal("fetch", async (url: string, { headers, body, signal }: RequestInit = {}) => {
    signal?.throwIfAborted();
    const request = {
      url,
      path: new URL(url).pathname,
      headers: new Headers(headers),
      body: typeof body === "string" ? JSON.parse(body) : undefined,
      signal,
    };
    sent.push(request);
    const reply = Promise.resolve(answer(request));
    return signal ? withAbort(reply, signal) : reply;
  });
  return sent;
}

export const json = (output: unknown, init?: ResponseInit): Response =>
  Response.json({ json: output }, init);

export const noAnswer = (): Promise<Response> => new Promise(() => {});

/** Lists the calls of these procedures until the test ends. They still reach the server. */
export function watchCalls(procedures: RegExp) {
  const calls: { procedure: string; input: unknown; isAnswered: boolean }[] = [];
  const send = globalThis.fetch;
  globalThis.fetch = (url, init) => {
    const procedure = typeof url === "string" ? (url.split("/rpc/")[1] ?? "") : "";
    if (!procedures.test(procedure) || typeof init?.body !== "string") return send(url, init);
    const call = { procedure, input: JSON.parse(init.body).json, isAnswered: false };
    calls.push(call);
    return send(url, init).finally(() => (call.isAnswered = true));
  };
  onTestFinished(() => void (globalThis.fetch = send));
  return calls;
}
