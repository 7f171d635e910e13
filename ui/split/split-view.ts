import { useSyncExternalStore } from "react";
import { useWindowDimensions } from "react-native";
import { secureStore } from "#platform/device/secure-store.ts";
import { useFoldRegions } from "./fold-regions.ts";
import { splitPaneLayout, splitsWindow } from "./pane-layout.ts";

export interface SplitViewState {
  /** The window is wide enough for the inbox beside a screen. */
  split: boolean;
  /** The user hid the inbox. */
  inboxHidden: boolean;
  inboxShown: boolean;
  inboxWidth: number;
  foldGap: number;
  foldActive: boolean;
  windowWidth: number;
  contentWidth: number;
}

interface SplitStore {
  hidden: boolean;
  chosenWidth: number | null;
}

const WIDTH_KEY = "velmorix.inbox-width";

let store: SplitStore = { hidden: false, chosenWidth: null };
const listeners = new Set<() => void>();

function change(changes: Partial<SplitStore>) {
  store = { ...store, ...changes };
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

const read = () => store;

export function setInboxHidden(hidden: boolean): void {
  if (hidden !== store.hidden) change({ hidden });
}

/** Also the width at the next start, when the device can store it. */
export function chooseInboxWidth(width: number): void {
  const chosenWidth = Math.round(width);
  change({ chosenWidth });
  secureStore.write(WIDTH_KEY, String(chosenWidth)).catch(() => {});
}

/** Never fails: without a stored width the pane has its default one. */
export async function loadInboxWidth(): Promise<void> {
  const width = Number(await secureStore.read(WIDTH_KEY).catch(() => null));
  // A width that was chosen while this was reading is newer.
  if (Number.isFinite(width) && width > 0 && store.chosenWidth === null) {
    change({ chosenWidth: width });
  }
}

export function useSplitView(): SplitViewState {
  const { width, height } = useWindowDimensions();
  const regions = useFoldRegions();
  const { hidden, chosenWidth } = useSyncExternalStore(subscribe, read, read);
  const { inboxWidth, gap, folded } = splitPaneLayout(width, height, chosenWidth, regions);
  const split = splitsWindow(width);
  const inboxShown = split && (!hidden || folded);
  return {
    split,
    inboxHidden: hidden,
    inboxShown,
    inboxWidth,
    foldGap: gap,
    foldActive: folded,
    windowWidth: width,
    contentWidth: inboxShown ? width - inboxWidth - gap : width,
  };
}
