import { useFocusEffect } from "expo-router";
import { useCallback, useEffect, useRef, useState } from "react";
import { errorText } from "#client/errors/error-text.ts";
import { noteSession } from "#client/session/note-session.ts";
import { lastAnswers } from "#client/stores/last-answers.ts";
import { appState } from "#platform/runtime/app-state.ts";
import { onLateEnd } from "./late-end.ts";
import { useInSpace } from "./leaving.ts";
import { useLatest } from "./use-latest.ts";

export interface LoadOptions {
  /** Names what is loaded, such as a bot's id. Another key forgets the data and loads anew. */
  key?: string;
  /** While false nothing is loaded, and the data stays. Turning true loads again. */
  enabled?: boolean;
  /** "foreground" also loads when the app returns; "once" only while there is no data. */
  when?: "focus" | "foreground" | "once";
  /** The error text for a failure that has no text of its own. */
  fallback?: string;
  /**
   * Keeps the answer under this name until the session changes, with all local changes. The next
   * screen begins with it, and still loads anew. Open screens of the same name show the same.
   */
  remember?: string;
}

export interface Load<Data> {
  /** Undefined until the first answer. A later failure leaves it as it is. */
  data: Data | undefined;
  /** The text of the latest load's failure. */
  error: string | undefined;
  /** Does nothing without the focus, since the next focus loads anyway. Never fails. */
  reload: () => Promise<void>;
  /** For a "Retry" button: clears the error and reloads. */
  retry: () => void;
  /**
   * A local change. A load that is under way is dropped, so that it can't undo the change, and an
   * earlier one's failure is out of date.
   */
  set: (change: (data: Data | undefined) => Data | undefined) => void;
}

interface Loaded<Data> {
  key: string;
  data?: Data | undefined;
  error?: string | undefined;
  /** The data comes from an earlier screen. */
  isRemembered?: boolean;
}

/** Whether there is an answer or a failure to show. */
export const hasSettled = ({ data, error }: Pick<Load<unknown>, "data" | "error">): boolean =>
  data !== undefined || error !== undefined;

/**
 * Loads a screen's data whenever the screen gains the focus, and when an action ends whose own screen
 * was left. An answer is dropped, and its signal aborted, after a loss of focus, a newer load or a
 * local change; so is one for a past session.
 * `load` may be a new function in each render: only `key` says that something else is to be loaded.
 */
export function useLoad<Data>(
  load: (signal: AbortSignal, last: Data | undefined) => Promise<Data>,
  { key = "", enabled = true, when = "focus", fallback, remember }: LoadOptions = {},
): Load<Data> {
  const name = remember && `${remember} ${key}`;
  const [kept, setLoaded] = useState(() => begin<Data>(key, name));
  const loaded = kept.key === key ? kept : begin<Data>(key, name);
  if (loaded !== kept) setLoaded(loaded);
  const { data, error } = loaded;
  const isLoaded = data !== undefined && !loaded.isRemembered;

  const canLoad = useInSpace() && enabled;
  const latest = useLatest({ load, fallback, data, isLoaded });

  const isKeptSession = useRef<() => boolean>(undefined);
  useEffect(() => {
    if (!name) return undefined;
    return lastAnswers.subscribe((changed) => {
      if (changed === name) setLoaded(withData(key, () => recall<Data>(name)));
    });
  }, [key, name]);

  /** Undefined while the screen has no focus or loading is not enabled. */
  const loader = useRef<{ key: string; start: () => Promise<void>; drop: () => void }>(undefined);

  useFocusEffect(
    useCallback(() => {
      if (!canLoad) return undefined;
      let running: AbortController | undefined;
      const drop = () => running?.abort();

      async function start() {
        drop();
        running = new AbortController();
        const { signal } = running;
        const isSameSession = noteSession();
        isKeptSession.current = isSameSession;
        const outcome = await latest()
          .load(signal, latest().data)
          .then(
            (answer) => ({ data: answer, error: undefined, isRemembered: false }),
            (failure: unknown) => ({ error: errorText(failure, latest().fallback) }),
          );
        if (signal.aborted || !isSameSession()) return;
        if (name && "data" in outcome) lastAnswers.set(name, outcome.data);
        setLoaded((last) => (last.key === key ? { ...last, ...outcome } : last));
      }

      loader.current = { key, start, drop };
      if (when !== "once" || !latest().isLoaded) void start();
      const unsubscribe = appState.onChange((state) => {
        if (when === "foreground" && state === "active") void start();
      });
      const ignoreLateEnds = when === "once" ? undefined : onLateEnd(() => void start());
      return () => {
        loader.current = undefined;
        unsubscribe();
        ignoreLateEnds?.();
        drop();
      };
    }, [latest, key, canLoad, when, name]),
  );

  const reload = async () => loader.current?.start();

  return {
    data,
    error,
    reload,
    retry() {
      setLoaded((last) => ({ ...last, error: undefined }));
      void reload();
    },
    // An action that began under another key still holds that render's `set`, which has no effect.
    set(change) {
      if (loader.current?.key === key) loader.current.drop();
      // A save may end when its screen is gone, and the next one begins with what is kept.
      if (name && lastAnswers.has(name) && isKeptSession.current?.()) {
        lastAnswers.set(name, change(recall(name)));
      } else {
        setLoaded(withData(key, change));
      }
    },
  };
}

const withData =
  <Data>(key: string, change: (data: Data | undefined) => Data | undefined) =>
  (last: Loaded<Data>): Loaded<Data> => {
    if (last.key !== key) return last;
    const data = change(last.data);
    return { key, data, error: data === undefined ? last.error : undefined };
  };

// oxlint-disable-next-line typescript/no-unnecessary-type-parameters -- whoever names it knows its type
const recall = <Data>(name: string) =>
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- the same name, the same kind of answer
  lastAnswers.get(name) as Data | undefined;

const begin = <Data>(key: string, name: string | undefined): Loaded<Data> =>
  name ? { key, data: recall(name), isRemembered: true } : { key };
