import { useSyncExternalStore } from "react";
import { useWindowDimensions } from "react-native";
import { createStoredPreference } from "#client/stores/stored-preference.ts";
import { createStore } from "#shared/state/store.ts";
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

const isHidden = createStore(false);

/** Null until the person has dragged the edge: the pane then has its default width. */
const storedWidth = createStoredPreference("inbox", "velmorix.inbox-width", (stored) => {
  const width = Number(stored);
  return Number.isFinite(width) && width > 0 ? width : null;
});

export const setInboxHidden = isHidden.set;

/** Also the width at the next start, when the device can store it. */
export const chooseInboxWidth = (width: number): void => void storedWidth.set(Math.round(width));

export const loadInboxWidth = storedWidth.loadUnlessChosen;

export function useSplitView(): SplitViewState {
  const { width, height } = useWindowDimensions();
  const regions = useFoldRegions();
  const hidden = useSyncExternalStore(isHidden.subscribe, isHidden.read);
  const chosenWidth = useSyncExternalStore(storedWidth.subscribe, storedWidth.current);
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
