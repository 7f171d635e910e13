import type { CodeOrder } from "./code-order.ts";

export type * from "./code-order.ts";

// Marks in the text would be copied with it.
const style: object = { direction: "ltr", unicodeBidi: "bidi-override" };

export const codeOrder: CodeOrder = { apply: String, style };
