/*
 * Pins down what a raw tag in a table cell turns into: a space, an image's decoded alt text, or
 * null.
 */
import { expect, test } from "vitest";
import { droppedTableHtmlText } from "./table-html.ts";

// An alt without a value gives "", but a missing alt gives null. Where several count, the first
// wins. References with an unlisted name or a code outside 1 to 0x10FFFF stay as written.
test.each([
  ["<br>", " "],
  ["<BR />", " "],
  ["<brand>", null],
  ["<b>", null],
  ["text <br>", null],
  ['<img alt="a &AMP; b">', "a & b"],
  ["<IMG src=x ALT=logo>after", "logo"],
  ["<img alt>", ""],
  ["<img src=x>", null],
  ["<img/>", null],
  ["<image alt=x>", null],
  ['<img alt="open>', null],
  ['<img alt="a > b">', "a > b"],
  ["<img title=' alt=wrong' alt = 'right'>", "right"],
  ['<img title=a" alt=wrong" alt=right>', "right"],
  ["<img data-alt=wrong alt=first alt=second>", "first"],
  ['<img alt="&#128514;&#x1f602;&nbsp;&copy;">', "😂😂\u00A0&copy;"],
  ['<img alt="&#0;&#x110000;&#99999999999;">', "&#0;&#x110000;&#99999999999;"],
])("%s", (html, text) => {
  expect(droppedTableHtmlText(html)).toBe(text);
});
