import type { FocusEvent, KeyboardEvent } from "react";
import { deviceLocale } from "../device/locale.web.ts";

export const rowKeys: object = {
  role: "toolbar",
  onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (event.key !== "ArrowLeft" && event.key !== "ArrowRight") return;
    const step = (event.key === "ArrowRight") === deviceLocale.isRightToLeft() ? -1 : 1;
    const buttons = [...event.currentTarget.querySelectorAll<HTMLElement>("button, [role=button]")];
    const focused = buttons.findIndex((button) => button === document.activeElement);
    event.preventDefault();
    buttons[focused + step]?.focus();
  },
};

export const tabStop = (isTabStop: boolean): object => ({
  tabIndex: isTabStop ? 0 : -1,

  // A stop that the arrow keys lead to shows the focus, which the page hides on "-1".
  onFocus({ currentTarget }: FocusEvent<HTMLElement>) {
    currentTarget.tabIndex = 0;
  },
  onBlur({ currentTarget }: FocusEvent<HTMLElement>) {
    currentTarget.tabIndex = isTabStop ? 0 : -1;
  },
});
