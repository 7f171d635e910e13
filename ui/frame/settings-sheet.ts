import type { Href } from "expo-router";
import { settingsRoutes } from "./settings-routes.ts";

type Closer = () => void;

/** The place of all settings screens among the app's other screens. */
export interface SheetNavigation {
  canGoBack(): boolean;
  goBack(): void;
  replace(route: string): void;
}

let closer: Closer | undefined;

/** Returns what takes the closer back, unless a newer one has come. */
export function registerSettingsSheet(close: Closer): () => void {
  closer = close;
  return () => {
    if (closer === close) closer = undefined;
  };
}

/** Without a screen underneath, such as after a link into the settings, home takes the place. */
export const settingsSheetCloser =
  (navigation: SheetNavigation): Closer =>
  () => {
    if (navigation.canGoBack()) navigation.goBack();
    else navigation.replace("index");
  };

export const closeSettingsSheet = (): void => closer?.();

/** For links that lead out of the settings. */
export function openFromSettingsSheet(router: { push: (route: Href) => void }, route: Href): void {
  closeSettingsSheet();
  router.push(route);
}

/** Takes a path as well as an address of the app. */
export function isSettingsLink(link: string): boolean {
  const path = link.replace(/^[a-z][a-z\d+.-]*:\/\//i, "").replace(/^\/+/, "");
  const name = path.split(/[/?#]/, 1)[0] ?? "";
  return Object.hasOwn(settingsRoutes, name) && !settingsRoutes[name]?.isInternal;
}
