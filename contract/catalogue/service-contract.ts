import { platform } from "./platform.ts";
import { runControl } from "./run-control.ts";

/** What the server offers to its operator and its web client alone. */
export const velmorixContract = { runControl, platform };
