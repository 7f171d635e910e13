import { expect, test } from "vitest";
import { speechFromBlocks } from "./speech.ts";

test("a message says what it tells in words", () => {
  const helper = { kind: "subagent", agentId: "h", name: "Bo", task: "maps" } as const;
  const speech = speechFromBlocks([
    { kind: "text", text: "Hello" },
    { kind: "image", artifactId: "i", mimeType: "image/png", name: "cat.png" },
    { ...helper, status: "running" },
    { ...helper, status: "completed", result: "Found it" },
    { ...helper, status: "completed" },
    {
      kind: "card",
      lines: [
        { k: "From", v: "Oslo" },
        { k: "To", v: "Bergen" },
      ],
    },
    { kind: "cloud_agent", agentId: "c", title: "Fix", status: "finished", url: "", prUrl: "x/1" },
  ]);
  expect(speech.split("\n")).toEqual([
    "Hello",
    "Bo is working on maps",
    "Found it",
    "Bo finished",
    "From: Oslo. To: Bergen",
    "Fix: finished x/1",
  ]);
});
