import { rightToLeftWords } from "#shared/text/right-to-left.ts";
import type * as Phone from "./code-order.tsx";

/** Marks in the text would be copied with it. */
export const inCodeOrder: typeof Phone.inCodeOrder = (code) =>
  code
    .split(rightToLeftWords)
    .map((part, index) => (index % 2 === 1 ? <bdi key={index}>{part}</bdi> : part));

export const codeDirection: typeof Phone.codeDirection = { dir: "ltr" };
