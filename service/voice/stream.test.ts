/*
 * Checks over real sockets that a stream ticket works once and that a page from a foreign origin
 * can't connect.
 */
import { once } from "node:events";
import { expect, onTestFinished, test } from "vitest";
import { WebSocket } from "ws";
import { open } from "../test-client.ts";

test("a ticket opens one stream, and a foreign page none", async () => {
  const { server, call } = await open({ managed: true });
  onTestFinished(server.close);
  const [bot] = await call("bots/list");
  const { ticket, path } = await call("voice/startStream", { botId: bot.id, mode: "realtime" });

  async function firstAnswer(origin: string) {
    const socket = new WebSocket(`${server.url}${path}`, { origin });
    // Rejects if the socket reports an error before it opens, which is how a refused origin shows.
    await once(socket, "open");
    socket.send(JSON.stringify({ type: "authenticate", version: 1, ticket }));
    const [frame] = await once(socket, "message");
    return JSON.parse(String(frame)).type;
  }

  // Has to leave the ticket unused: the connection is cut before a ticket is sent, so the next
  // attempt can still redeem it.
  await expect(firstAnswer("https://example.com")).rejects.toThrow("socket hang up");
  expect([await firstAnswer("tovela://"), await firstAnswer(server.url)]).toEqual([
    "ready",
    "error",
  ]);
});
