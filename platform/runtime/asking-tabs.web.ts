import type { OnlyTab } from "./only-tab.ts";

type Message =
  | { kind: "asks"; rank: number; at: number }
  | { kind: "starts"; at: number }
  | { kind: "runs" | "leave" | "left" };

/** For how long a tab that runs the app may take to say so. */
const ANSWER_MS = 300;
/** The same for a tab that was too busy for that a moment ago. */
const BUSY_ANSWER_MS = 5000;
const LEAVE_MS = 2000;
/** A tab that hears something later than this was put to sleep by the system, and not just busy. */
const BUSY_MS = 10_000;
/** The window's name while its page loads again: it outlasts the page, also where storage is blocked. */
const OTHER_RUNS = "another tab runs the app";

/**
 * A page that came without https gets no locks from its browser. Its tabs ask each other instead. Of
 * two that ask at the same time, the one of the lower rank runs the app.
 */
export function createAskingTabs(name: string): OnlyTab {
  const channel = new BroadcastChannel(name);
  let rank = Math.random();
  let state: "waiting" | "asking" | "running" | "leaving" = "waiting";
  let hear: ((kind: Message["kind"]) => void) | undefined;
  const tell = (message: Message) => channel.postMessage(message);

  channel.addEventListener("message", ({ data }: MessageEvent<Message>) => {
    const isLate = "at" in data && Date.now() - data.at > BUSY_MS;
    if (data.kind === "asks") {
      const goesFirst = state === "running" || (state === "asking" && rank < data.rank);
      if (goesFirst && !isLate) tell({ kind: "runs" });
    } else if (state === "running" && (isLate || data.kind === "leave" || data.kind === "runs")) {
      if (data.kind === "runs") window.name = OTHER_RUNS; // it was too busy to say so in time
      state = "leaving";
      location.reload();
    } else {
      hear?.(data.kind === "starts" ? "runs" : data.kind);
    }
  });
  window.addEventListener("pagehide", () => {
    if (state === "running" || state === "leaving") tell({ kind: "left" });
  });

  const hears = (kind: Message["kind"], withinMs: number) =>
    new Promise<boolean>((resolve) => {
      setTimeout(() => resolve(false), withinMs);
      hear = (heard) => {
        if (heard === kind) resolve(true);
      };
    });

  function run() {
    // One that the system had put to sleep hears this when it wakes up.
    tell({ kind: "starts", at: Date.now() });
    state = "running";
    return true;
  }

  async function claim() {
    state = "asking";
    const isOtherBusy = window.name === OTHER_RUNS;
    window.name = "";
    tell({ kind: "asks", rank, at: Date.now() });
    if (!(await hears("runs", isOtherBusy ? BUSY_ANSWER_MS : ANSWER_MS))) return run();
    state = "waiting";
    return false;
  }

  return {
    claim,
    async takeOver() {
      tell({ kind: "leave" });
      await hears("left", LEAVE_MS); // until then the app may still write there
      rank -= 1; // before the tab that has left, which asks again once it has loaded
      return claim();
    },
  };
}
