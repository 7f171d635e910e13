import { useFocusEffect } from "expo-router";
import { useCallback, useLayoutEffect, useRef, useState } from "react";
import { errorText } from "#client/errors/error-text.ts";
import { noteSession } from "#client/session/note-session.ts";
import { appState } from "#platform/runtime/app-state.ts";

export interface LoadOptions {
  /** Names what is loaded, such as a bot's id. Another key forgets the data and loads anew. */
  key?: string;
  /** While false nothing is loaded, and the data stays. Turning true loads again. */
  enabled?: boolean;
  /** "foreground" also loads when the app returns; "once" only while there is no data. */
  when?: "focus" | "foreground" | "once";
  /** The error text for a failure that has no text of its own. */
  fallback?: string;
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
}

/**
 * Loads a screen's data whenever the screen gains the focus. An answer is dropped, and its signal
 * aborted, after a loss of focus, a newer load or a local change; so is one for a past session.
 * `load` may be a new function in each render: only `key` says that something else is to be loaded.
 */
export function useLoad<Data>(
  load: (signal: AbortSignal, last: Data | undefined) => Promise<Data>,
  { key = "", enabled = true, when = "focus", fallback }: LoadOptions = {},
): Load<Data> {
  const [loaded, setLoaded] = useState<Loaded<Data>>({ key });
  if (loaded.key !== key) setLoaded({ key });
  const { data, error }: Loaded<Data> = loaded.key === key ? loaded : { key };

  const latest = useRef({ load, fallback, data });
  useLayoutEffect(() => {
    latest.current = { load, fallback, data };
  });

  /** Undefined while the screen has no focus or loading is not enabled. */
  const loader = useRef<{ key: string; start: () => Promise<void>; drop: () => void }>(undefined);

  useFocusEffect(
    useCallback(() => {
      if (!enabled) return undefined;
      let running: AbortController | undefined;
      const drop = () => running?.abort();

      async function start() {
        drop();
        running = new AbortController();
        const { signal } = running;
        const isSameSession = noteSession();
        const outcome = await latest.current.load(signal, latest.current.data).then(
          (answer) => ({ data: answer, error: undefined }),
          (failure: unknown) => ({ error: errorText(failure, latest.current.fallback) }),
        );
        if (signal.aborted || !isSameSession()) return;
        setLoaded((last) => (last.key === key ? { ...last, ...outcome } : last));
      }

      loader.current = { key, start, drop };
      if (when !== "once" || latest.current.data === undefined) void start();
      const unsubscribe = appState.onChange((state) => {
        if (when === "foreground" && state === "active") void start();
      });
      return () => {
        loader.current = undefined;
        unsubscribe();
        drop();
      };
    }, [key, enabled, when]),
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
      setLoaded((last) => {
        if (last.key !== key) return last;
        const changed = change(last.data);
        return { key, data: changed, error: changed === undefined ? last.error : undefined };
      });
    },
  };
}
