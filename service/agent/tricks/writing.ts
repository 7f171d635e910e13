/*
 * Written replies that show how a chat renders text. Most entries say one prepared text, and only
 * the search entry strings several steps together.
 */
import { say, useTool, write } from "../steps.ts";
import { code, diagram, longText, markdownTour, remoteImage, table } from "../texts.ts";
import type { Trick } from "../trick.ts";

export const writing: Trick[] = [
  {
    word: "markdown",
    shows: "headings, lists, quotes, links and code",
    turn: () => say(markdownTour),
  },
  { word: "code", shows: "a piece of code", turn: () => say(code) },
  { word: "table", shows: "a wide table", turn: () => say(table) },
  { word: "long", shows: "a reply that takes a while", turn: () => say(longText) },
  {
    word: "search",
    shows: "steps with tools",
    *turn() {
      // These words don't become a message of their own: the test for this entry expects a single
      // text block, the one said at the end.
      yield* write("Let me look that up.");
      yield* useTool("web_search", "Searching the web");
      yield* useTool("web_fetch", "Reading example.com");
      yield* useTool("web_fetch", "Reading example.org");
      yield* say(
        "Here is what I found: **three sources agree**, and one has a [picture](https://example.com/).",
      );
    },
  },
  { word: "diagram", shows: "a flow chart", turn: () => say(diagram) },
  { word: "remote", shows: "a picture from another site", turn: () => say(remoteImage) },
];
