import { appState, type AppStateName } from "#platform/runtime/app-state.ts";
import { reportMobileError } from "./crash-monitoring.ts";

const BUDGET_MS = 20_000;

let isStarted = false;
let isCompleted = false;
let isMounted = false;
/** Time that the app may still take, counted only while someone sees it. */
let budget = BUDGET_MS;
let foregroundSince: number | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;
let endWatch: (() => void) | undefined;
const pending = new Set<string>();

/** Reports a launch that never comes to an end, with the steps that it waits for. */
export function startMobileStartupWatchdog(): void {
  if (isStarted) return;
  isStarted = true;
  endWatch = appState.onChange((state) => (state === "active" ? resume() : pause()));
  const hidden: AppStateName[] = ["background", "inactive"];
  if (!hidden.includes(appState.current())) resume();
}

function resume() {
  if (foregroundSince !== undefined || isCompleted) return;
  foregroundSince = Date.now();
  timer = setTimeout(reportStall, budget);
}

function pause() {
  if (foregroundSince === undefined) return;
  budget = Math.max(0, budget - (Date.now() - foregroundSince));
  foregroundSince = undefined;
  clearTimeout(timer);
}

function reportStall() {
  const steps = [...pending].toSorted().join(", ");
  const cause = steps || (isMounted ? "render" : "router");
  reportMobileError(new Error(`Mobile startup stalled: ${cause}`), "mobile.startup");
  end();
}

function end() {
  clearTimeout(timer);
  endWatch?.();
}

/** The root layout stands, so that what is missing is no longer the router. */
export function markMobileStartupMounted(): void {
  isMounted = true;
}

/** The label names the step in a report. */
export async function trackMobileStartup<Value>(
  label: string,
  work: Promise<Value>,
): Promise<Value> {
  pending.add(label);
  try {
    return await work;
  } catch (error) {
    reportMobileError(error, "mobile.startup");
    throw error;
  } finally {
    pending.delete(label);
  }
}

/** The splash screen has gone. */
export function completeMobileStartup(): void {
  isCompleted = true;
  end();
}
