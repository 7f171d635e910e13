/*
 * Checks which of several call requests rings, with times in milliseconds since the epoch.
 */
import { expect, test } from "vitest";
import { ringingCall } from "./ringing-call.ts";

const request = (callId: string, expires: number) => ({
  kind: "call_request" as const,
  status: "ringing" as const,
  callId,
  reason: "",
  opening: "",
  expiresAt: new Date(expires).toISOString(),
});

// At time 5 the user's own request is passed over for its role, and the one that expires at 5 has
// already ended. The one at 6 still rings.
test("the first request of a bot that hasn't expired rings", () => {
  const messages = [
    { role: "user" as const, blocks: [request("own", 9)] },
    { role: "bot" as const, blocks: [request("expired", 5)] },
    { role: "bot" as const, blocks: [request("rings", 6)] },
  ];
  expect(ringingCall(messages, 5)?.callId).toBe("rings");
});
