import { moveFocus } from "./menu-focus.ts";

export const menuKeys: object = { onKeyDown: moveFocus };
