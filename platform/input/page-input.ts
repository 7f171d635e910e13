// A phone does by itself what a page has to be taught about presses and the focus.
export type * from "./page-input.web.ts";
