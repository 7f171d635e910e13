import { expect, test } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { heardText } from "./heard-text.ts";

const inGerman = new Map([
  ["Allow access to {site}?", "Zugriff auf {site} erlauben?"],
  ["archived", "archiviert"],
]);
const t = (text: string, params: object = {}) =>
  Object.entries(params).reduce(
    (shown, [name, value]) => shown.replace(`{${name}}`, String(value)),
    inGerman.get(text) ?? text,
  );

const file = { artifactId: "a", mimeType: "audio/wav", name: "chime.wav" };
const approval = { kind: "site", site: "a.example" } as const;
const actions = ["allow", "deny"].map((id) => ({ id, label: id }));

test.each<[MessageBlock[], string]>([
  [
    [
      { kind: "text", text: "**Listen** to `this`" },
      { kind: "file", size: 16_044, ...file },
    ],
    "Listen to this\nchime.wav",
  ],
  [
    [{ kind: "text", text: "See:\n```mermaid\ngraph LR\n  A --> B\n```\nDone" }],
    "See: Diagram Done",
  ],
  [[{ kind: "image", ...file, name: "" }], "Photo"],
  [
    [{ kind: "ask", text: "Allow it?", approvalEffectId: "e", approval, actions }],
    "Zugriff auf a.example erlauben?",
  ],
  [[{ kind: "child_bot", botId: "b", name: "Ada", status: "archived" }], "Ada archiviert"],
])("%j is heard as %j", (blocks, text) => {
  expect(heardText({ blocks }, t)).toBe(text);
});
