/*
 * Feeds a sample reply to parseGrowing in steps, handing each result to the next call, and
 * compares the blocks with those of a parse from scratch.
 */
import { expect, test } from "vitest";
import { tree } from "./nodes.ts";
import { parseGrowing, replyParser } from "./parse.ts";
import { markdown } from "./parser.ts";
import { sampleReply } from "./sample.ts";

const parseWhole = (text: string) => tree(markdown.parse(text, {}));

test.each([1, 7, 40])("a reply that grows by %i letters reads as if parsed whole", (step) => {
  let growing = parseGrowing("");
  // The bound lets the last slice reach the end.
  for (let end = step; end < sampleReply.length + step; end += step) {
    const text = sampleReply.slice(0, end);
    growing = parseGrowing(text, growing);
    expect(growing.blocks, text.slice(-80)).toEqual(parseWhole(text));
  }
});
