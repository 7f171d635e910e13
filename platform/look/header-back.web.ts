export type * from "./header-back.ts";

export const hasHeaderBack: boolean = false;
