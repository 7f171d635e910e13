import { createStore } from "#shared/state/store.ts";
import type { GlyphName } from "../controls/symbol.tsx";

export interface MessageMenuItem {
  /** Unique within its group. */
  name: string;
  text: string;
  icon: GlyphName;
  onPress: () => void;
}

export interface MessageMenu {
  /** The pressed point, in the window. */
  anchor: { x: number; y: number };
  reactions: { emoji: string; onPress: () => void }[];
  groups: MessageMenuItem[][];
}

const openMenu = createStore<MessageMenu | undefined>(undefined);

/** Replaces the menu that is open. */
export const presentMessageMenu = (menu: MessageMenu) => openMenu.set(menu);

export const closeMessageMenu = () => openMenu.set(undefined);

export const getMessageMenu = openMenu.read;

export const subscribeMessageMenu = openMenu.subscribe;

const margin = 12;

export interface MenuSpace {
  width: number;
  height: number;
  insets: { top: number; bottom: number; left: number; right: number };
  anchor: { x: number; y: number };
  /** 0 until it is known. */
  measuredHeight: number;
  maxWidth: number;
}

/** Covers the pressed point with the upper third of the menu, as far as the window has room. */
export function messageMenuPlacement(space: MenuSpace) {
  const { width, height, insets, anchor, measuredHeight, maxWidth } = space;
  const minLeft = Math.min(width, insets.left + margin);
  const minTop = Math.min(height, insets.top + margin);
  const maxRight = width - insets.right - margin;
  const maxBottom = height - insets.bottom - margin;
  const menuWidth = Math.max(0, Math.min(maxWidth, maxRight - minLeft));
  const maxHeight = Math.max(0, maxBottom - minTop);
  const menuHeight = Math.min(measuredHeight, maxHeight);
  return {
    left: Math.max(minLeft, Math.min(anchor.x - menuWidth / 2, maxRight - menuWidth)),
    top: Math.max(minTop, Math.min(anchor.y - menuHeight / 3, maxBottom - menuHeight)),
    menuWidth,
    maxHeight,
  };
}
