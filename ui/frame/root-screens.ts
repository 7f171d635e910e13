import { glassHeaderOptions } from "../theme/header-options.ts";
import { cancelHeaderOptions, formHeaderOptions } from "./header-buttons.tsx";
import { leaveScreen } from "./leave-screen.ts";

type Translate = (text: string) => string;

/** Rests at these heights where the platform shows the screen as a sheet. */
const sheet = (heights: number[]) => ({
  sheetAllowedDetents: heights,
  sheetGrabberVisible: false,
});

const fullScreen = {
  headerShown: false,
  presentation: "card",
  sheetExpandsWhenScrolledToEdge: false,
} as const;

/** Android draws no header on a "formSheet", so a screen with a title or header buttons is this. */
const modal = { presentation: "modal", gestureEnabled: true } as const;

/** Also where the platform shows it as a page. */
export const isSheet = (options: { presentation?: string; sheetAllowedDetents?: unknown }) =>
  (options.presentation ?? "card") !== "card" || options.sheetAllowedDetents !== undefined;

/** How the app's screens are shown, apart from the two that are chats. */
export const rootScreens = (t: Translate) => ({
  index: { headerShown: false, title: "Velmorix" },
  search: { title: t("Search"), ...fullScreen, ...sheet([1]) },
  "sign-in": { headerShown: false, title: t("Sign in") },
  "(settings)": { ...fullScreen, ...sheet([0.95]) },
  server: { title: t("Server"), ...modal, ...cancelHeaderOptions(t("Cancel"), leaveScreen) },
  "new-group": {
    title: t("New group chat"),
    ...modal,
    ...formHeaderOptions({ onClose: leaveScreen }),
  },
  "new-space": {
    title: t("New private space"),
    ...modal,
    ...cancelHeaderOptions(t("Cancel"), leaveScreen),
  },
  "peer-chat": { title: t("Thread") },
  artifacts: glassHeaderOptions(t("Artifacts")),
  artifact: { title: t("Artifact") },
  "group-settings": glassHeaderOptions(t("Group settings")),
  "bot-profile": glassHeaderOptions(t("Profile")),
  "bot-settings": glassHeaderOptions(t("Chat settings")),
  "bot-model": glassHeaderOptions(t("Model")),
  routines: glassHeaderOptions(t("Routines")),
  routine: glassHeaderOptions(t("Routine")),
  computer: { title: t("Computer") },
  image: {
    title: t("Image"),
    headerShown: false,
    presentation: "fullScreenModal" as const,
    animation: "fade" as const,
  },
});

interface NamedRoute {
  name: string;
}

/**
 * As the router itself sorts the screens of a folder. Declared in any other order, they make it draw
 * everything a second time right after the first.
 */
export function inRouterOrder(a: NamedRoute, b: NamedRoute): number {
  if (isIndex(a) !== isIndex(b)) return isIndex(a) ? -1 : 1;
  if (a.name.length !== b.name.length) return a.name.length - b.name.length;
  return a.name < b.name ? -1 : 1;
}

const isIndex = ({ name }: NamedRoute) => name === "index" || name.startsWith("(");
