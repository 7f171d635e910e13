import type { FocusEvent } from "react";
import { isTextField } from "../input/typing.web.ts";
import { moveFocus } from "./menu-focus.web.ts";

export const menuKeys: object = {
  onKeyDown: moveFocus,
  onFocus({ target, relatedTarget }: FocusEvent<HTMLElement>) {
    // Only a finger or a mouse opens a menu while a field has the focus. The browser still takes the
    // field's keyboard for the one in use, and would draw a ring.
    if (!isTextField(relatedTarget)) return;
    target.blur();
    target.focus({ preventScroll: true, focusVisible: false });
  },
};
