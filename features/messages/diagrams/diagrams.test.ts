import { expect, test } from "vitest";
import { isMermaidFence } from "../markdown/parse/fences.ts";
import { diagramScriptUrl, parseDiagramMessage } from "./diagram-page.ts";

test("a fence is a diagram when its first word says so", () => {
  const infos = [" MERMAID wide", "mermaid", "mermaids", "js mermaid", undefined];
  expect(infos.filter((info) => isMermaidFence(info))).toEqual([" MERMAID wide", "mermaid"]);
});

test("the renderer lies at the root of the server", () => {
  expect(diagramScriptUrl("https://a.example/app/")).toBe(
    "https://a.example/api/v1/assets/mermaid.js",
  );
});

test.each([
  ['{"type":"drawn","height":9,"words":"A, B"}', { type: "drawn", height: 9, words: "A, B" }],
  ['{"type":"drawn","height":10000,"words":1}', { type: "drawn", height: 10_000, words: "" }],
  ['{"type":"drawn","height":12000}', { type: "failed" }],
  ['{"type":"failed"}', { type: "failed" }],
  ['{"type":"drawn","height":0}', undefined],
  ['{"type":"drawn","height":"5"}', undefined],
  ['{"type":"drawn","height":1e999}', undefined],
  ["null", undefined],
  ["drawn", undefined],
])("the page says %s", (text, message) => {
  expect(parseDiagramMessage(text)).toEqual(message);
});
