import type { OnlyTab } from "./only-tab.ts";

type Message = { kind: "asks"; rank: number } | { kind: "runs" | "leave" | "left" };

/** For how long a tab that runs the app may take to say so. */
const ANSWER_MS = 300;
const LEAVE_MS = 2000;

/**
 * A page that came without https gets no locks from its browser. Its tabs ask each other instead. Of
 * two that ask at the same time, the one of the lower rank runs the app.
 */
export function createAskingTabs(name: string): OnlyTab {
  const channel = new BroadcastChannel(name);
  const rank = Math.random();
  let state: "waiting" | "asking" | "running" = "waiting";
  let hear: ((kind: Message["kind"]) => void) | undefined;
  const tell = (message: Message) => channel.postMessage(message);

  channel.addEventListener("message", ({ data }: MessageEvent<Message>) => {
    const goesFirst = data.kind === "asks" && state === "asking" && rank < data.rank;
    if (goesFirst || (data.kind === "asks" && state === "running")) tell({ kind: "runs" });
    else if (data.kind === "leave" && state === "running") location.reload();
    else hear?.(data.kind);
  });
  window.addEventListener("pagehide", () => {
    if (state === "running") tell({ kind: "left" });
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
    tell({ kind: "leave" });
    tell({ kind: "runs" });
    state = "running";
    return true;
  }

  return {
    async claim() {
      state = "asking";
      tell({ kind: "asks", rank });
      if (!(await hears("runs", ANSWER_MS))) return run();
      state = "waiting";
      return false;
    },
    async takeOver() {
      tell({ kind: "leave" });
      await hears("left", LEAVE_MS); // until then the app may still write there
      return run();
    },
  };
}
