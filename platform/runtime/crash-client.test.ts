/*
 * Sends one fatal error through the real crash client to a throwaway local server, then checks the
 * request that arrives. The server has to listen first, because its port becomes part of the
 * report address.
 */
import { createServer } from "node:http";
import { text } from "node:stream/consumers";
import { expect, test } from "vitest";
import { crashClient, type CrashEvent } from "#platform/runtime/crash-client.ts";

/** Resolves with the first request that arrives. */
async function listen() {
  const { promise: request, resolve } = Promise.withResolvers<{ path: string; body: string }>();
  const server = createServer((incoming, response) => {
    response.end("{}", () => server.close());
    const [path = ""] = incoming.url?.split("?") ?? [];
    resolve(text(incoming).then((body) => ({ path, body })));
  });
  // Port 0 lets the system pick a free one, which is read back below.
  await new Promise<void>((listening) => server.listen(0, listening));
  const address = server.address();
  return { port: typeof address === "object" ? address?.port : 0, request };
}

test("a fatal error of an earlier build reaches the server that asked for reports", async () => {
  const { port, request } = await listen();
  let thrown: unknown;
  crashClient.start({
    address: `http://key@127.0.0.1:${port}/api/monitoring/native/mobile/0`,
    environment: "test",
    filter(event, original) {
      thrown = original;
      // `release` and `dist` may travel in `extra`, so they must be on the event before this
      // deletes it.
      delete event.extra;
      return event;
    },
  });
  const error = new Error("broken", { cause: new Error("the reason") });
  const tags = { operation: "mobile.startup" };
  crashClient.capture(error, { tags, fatalBy: "onerror", release: "app@1.0+7", dist: "7" });

  const { path, body } = await request;
  // An envelope has its own header, then an item header, then the event, hence index 2.
  const event: CrashEvent = JSON.parse(body.split("\n")[2] ?? "");
  // The address's last segment, 0, is the project and moves behind `/api/`.
  expect(path).toBe("/api/monitoring/native/mobile/api/0/envelope/");
  expect(thrown).toBe(error);
  expect(event).toMatchObject({ level: "fatal", release: "app@1.0+7", dist: "7", tags });
  // Causes come before the error that wraps them.
  expect(event.exception?.values?.map(({ value }) => value)).toEqual(["the reason", "broken"]);
  expect(event).not.toHaveProperty("extra");
  expect(await crashClient.flush()).toBe(true);
});
