import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useState,
  useSyncExternalStore,
} from "react";
import { createStore } from "#shared/state/store.ts";
import { useAppForeground } from "#ui/hooks/foreground.ts";

const FocusContext = createContext(true);
const ViewportContext = createContext<AvatarViewport | undefined>(undefined);
const RowContext = createContext<string | undefined>(undefined);

interface AvatarScreenFocusProps {
  /** The screen's own. */
  navigation: {
    isFocused: () => boolean;
    addListener: (event: "focus" | "blur", listener: () => void) => () => void;
  };
  children: ReactNode;
  /** Where the router already knows it while it draws; the events of `navigation` come later. */
  isFocused?: boolean;
}

/** Around each screen: the avatars of one that is covered keep still. */
export function AvatarScreenFocus({ navigation, children, isFocused }: AvatarScreenFocusProps) {
  const [lastTold, setLastTold] = useState(true);
  useEffect(() => {
    const update = () => setLastTold(navigation.isFocused());
    update();
    const stops = [navigation.addListener("focus", update), navigation.addListener("blur", update)];
    return () => stops.forEach((stop) => stop());
  }, [navigation]);
  return <FocusContext value={isFocused ?? lastTold}>{children}</FocusContext>;
}

/** Unlike the router's `useIsFocused`, it also answers outside any screen: there with true. */
export const useScreenFocused = (): boolean => useContext(FocusContext);

export interface AvatarViewport {
  /** Takes the keys of all the rows that can be seen now. */
  update: (keys: Iterable<string>) => void;
  subscribe: (listener: () => void) => () => void;
  has: (key: string) => boolean;
}

/** Which rows of a list can be seen. The list itself reports them. */
export function createAvatarViewport(): AvatarViewport {
  const visible = createStore(new Set<string>());
  return {
    update: (keys) => visible.set(new Set(keys)),
    subscribe: visible.subscribe,
    has: (key) => visible.read().has(key),
  };
}

interface AvatarViewportScopeProps {
  viewport: AvatarViewport;
  children: ReactNode;
}

export const AvatarViewportScope = ({ viewport, children }: AvatarViewportScopeProps) => (
  <ViewportContext value={viewport}>{children}</ViewportContext>
);

interface AvatarRowProps {
  /** The row's key in its list. */
  id: string;
  children: ReactNode;
}

export const AvatarRow = ({ id, children }: AvatarRowProps) => (
  <RowContext value={id}>{children}</RowContext>
);

export const subscribeNothing = () => () => {};

/** Whether somebody can see the avatar. Avatars move only then. */
export function useAvatarOnScreen(): boolean {
  const isFocused = useScreenFocused();
  const isForeground = useAppForeground();
  const viewport = useContext(ViewportContext);
  const row = useContext(RowContext);
  const isVisible = useSyncExternalStore(
    viewport?.subscribe ?? subscribeNothing,
    () => viewport === undefined || row === undefined || viewport.has(row),
  );
  return isFocused && isForeground && isVisible;
}
