/** How often the server is told that somebody looks at a running computer. */
export const COMPUTER_HEARTBEAT_MS = 60_000;
/** For the requests that start a computer: "computer/boot" and "bots/setComputer". */
export const COMPUTER_LIFECYCLE_TIMEOUT_MS = 120_000;
