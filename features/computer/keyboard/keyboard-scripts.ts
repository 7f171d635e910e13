import type { ComputerKeyboardCommand } from "./keyboard-commands.ts";

/* What the app runs in the screen's page. A web view wants each script to end in `true`. */

export const COMPUTER_KEYBOARD_READY_MESSAGE = "velmorix-computer-keyboard-ready";
export const NATIVE_COMPUTER_KEYBOARD_BOOT = "window.__tovelaNativeKeys = true; true;";

/** JSON that can stand in any script, also in one between HTML tags. */
const literal = (value: unknown) =>
  JSON.stringify(value).replaceAll(
    /[<\u2028\u2029]/g,
    (character) => `\\u${character.charCodeAt(0).toString(16).padStart(4, "0")}`,
  );

const readyMessage = (session: string) => `${COMPUTER_KEYBOARD_READY_MESSAGE}:${session}`;

export const isComputerKeyboardReadyMessage = (text: string, session: string): boolean =>
  text === readyMessage(session);

export const computerKeyboardScript = (command: ComputerKeyboardCommand): string =>
  `if (window.tovelaComputerKeyboard) window.tovelaComputerKeyboard.run(${literal(command)}); true;`;

/** Looks for the page's receiver for 30 seconds, and posts the ready message when it is there. */
export const computerKeyboardReadyProbe = (session: string): string => `(function check(left) {
  var keyboard = window.tovelaComputerKeyboard, app = window.ReactNativeWebView;
  if (keyboard && typeof keyboard.run === "function" && app) {
    app.postMessage(${literal(readyMessage(session))});
  } else if (left > 1) setTimeout(check, 100, left - 1);
})(300); true;`;

/**
 * The page may go to any other site, which must not get the passwords that are typed. The script
 * itself checks where it runs: the app hears of a navigation too late, and no page can fake `location`.
 */
export const onlyAtOrigin = (url: string, script: string): string =>
  `if (location.origin === ${literal(new URL(url).origin)}) { ${script} } true;`;
