/*
 * Replaces the router with objects and hooks that read one mutable `stack`, so that a test can
 * render a single screen and see what it asked for. Attempts to go somewhere are recorded in
 * `steps` and leave the path as it is. Focus is kept twice, as a store for the hooks and as events
 * for listeners, and `setFocus` moves both together. A test sets the path and params it wants
 * before it renders, because a change to `stack` by itself makes nothing render again.
 */
import { act } from "@testing-library/react";
import { type ReactNode, useEffect, useSyncExternalStore } from "react";
import { beforeEach } from "vitest";
import { createListeners } from "#shared/state/listeners.ts";
import { createStore } from "#shared/state/store.ts";

/*
 * Stands in for expo-router around one screen:
 *
 *   vi.mock("expo-router", () => import("#tests/router.ts"));
 *   import { stack } from "#tests/router.ts";
 */

interface ScreenOptions {
  title?: string;
  headerTitle?: () => ReactNode;
  headerLeft?: () => ReactNode;
  headerRight?: () => ReactNode;
}

const focus = createStore(true);
const events = createListeners<[name: string]>();

/**
 * A function, so that each reset gets new objects: `steps` is pushed to in place, and a shared
 * array would carry one test's steps into the next.
 */
const fresh = () => ({
  path: "/",
  params: {} as Record<string, string>,
  /** What the screen has set for its header. */
  options: {} as ScreenOptions,
  /** Where the screen has tried to go, as in `["push", "/account"]`. */
  steps: [] as [way: string, to: unknown][],
});

function setFocus(isFocused: boolean) {
  // By the time act returns, React has rendered and run its effects, so a test can assert right
  // after `stack.blur()`.
  act(() => {
    focus.set(isFocused);
    events.notify(isFocused ? "focus" : "blur");
  });
}

/** The test's side of the router. It starts anew with each test. */
export const stack = {
  ...fresh(),
  /** Another screen covers this one. */
  blur: () => setFocus(false),
  focus: () => setFocus(true),
};

beforeEach(() => {
  // Filled in place, since tests and the hooks below hold this very object.
  Object.assign(stack, fresh());
  focus.set(true);
});

const go = (way: string) => (to?: unknown) => void stack.steps.push([way, to]);
const setParams = (params: object) => void (stack.params = { ...stack.params, ...params });
const setOptions = (options: ScreenOptions) =>
  void (stack.options = { ...stack.options, ...options });

export const router = {
  push: go("push"),
  navigate: go("navigate"),
  replace: go("replace"),
  back: go("back"),
  dismissTo: go("dismissTo"),
  dismissAll: go("dismissAll"),
  canGoBack: () => stack.path !== "/",
  canDismiss: () => stack.path !== "/",
  setParams,
};

const navigation = {
  getState: () => undefined,
  isFocused: focus.read,
  addListener: (name: string, listener: () => void) =>
    events.subscribe((event) => {
      if (event === name) listener();
    }),
  setParams,
  setOptions,
};

const container = {
  getCurrentRoute: () => ({
    key: JSON.stringify([stack.path, stack.params]),
    params: stack.params,
  }),
};

export const useNavigationContainerRef = () => container;
export const useRouter = () => router;
export const useNavigation = () => navigation;
const openRoute = () => ({ key: "screen-1", params: stack.params });

export const useRoute = openRoute;
export const useRootNavigationState = () => ({ index: 0, routes: [openRoute()] });
export const usePathname = () => stack.path;
export const useIsFocused = () => useSyncExternalStore(focus.subscribe, focus.read);

export function useFocusEffect(effect: () => (() => void) | undefined) {
  const isFocused = useIsFocused();
  // Losing focus runs the effect's cleanup, and getting it back runs the effect anew. Callers must
  // memoise the effect, or it runs again with each render.
  useEffect(() => (isFocused ? effect() : undefined), [isFocused, effect]);
}

function Screen({ options = {} }: { options?: ScreenOptions }) {
  useEffect(() => setOptions(options));
  return null;
}

export const Stack = { Screen };
