import {
  type ComponentType,
  type ReactNode,
  useEffect,
  useState,
  useSyncExternalStore,
} from "react";
import { isMissingScript, isScriptGone } from "#client/errors/missing-script.ts";
import { reportMobileError } from "#client/monitoring/crash-monitoring.ts";
import { useI18n } from "#i18n/t.ts";
import { appUpdates } from "#platform/runtime/updates.ts";
import { createStore } from "#shared/state/store.ts";
import { PlainPage } from "./plain-page.tsx";

export interface Later<Props> {
  (props: Props): ReactNode;
  /** Fetches it before it is asked for, so that it stands there at once. */
  preload: () => Promise<unknown>;
}

/** The stand-in for a decoration that nobody misses. */
export const Nothing = () => null;

const FIRST_RETRY_MS = 2000;
const SLOWEST_RETRY_MS = 30_000;

/**
 * A component whose code comes when it is first shown. In a browser that is a script of its own:
 * what few people need at once shouldn't delay everyone's start. (React's own `lazy` would show it up
 * to 300 ms later.)
 *
 * A script that can't be fetched is asked for again until it comes. Meanwhile `StandIn` stays. A
 * screen is given none, and says in its own place that it is missing.
 */
export function later<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  StandIn?: ComponentType<Props>,
): Later<Props> {
  // A store, and not state: React then replaces the stand-in in the very task in which `load` ends,
  // so that no press can begin on the stand-in between the two.
  const loaded = createStore<{ Component: ComponentType<Props> } | undefined>(undefined);
  async function preload() {
    if (loaded.read()) return;
    const Component = await load();
    loaded.set(loaded.read() ?? { Component });
  }

  function LaterComponent(props: Props) {
    const shown = useSyncExternalStore(loaded.subscribe, loaded.read);
    const [failure, setFailure] = useState<{ error: unknown }>();
    const [attempt, setAttempt] = useState(0);
    const retry = () => setAttempt((last) => last + 1);

    useEffect(() => {
      if (shown) return undefined;
      let timer: ReturnType<typeof setTimeout> | undefined;
      let isOver = false;
      preload().catch((error: unknown) => {
        if (isOver) return;
        if (attempt === 0 && !isMissingScript(error)) reportMobileError(error, "react.render");
        setFailure({ error });
        const delay = Math.min(FIRST_RETRY_MS * 2 ** attempt, SLOWEST_RETRY_MS);
        timer = setTimeout(() => setAttempt(attempt + 1), delay);
      });
      return () => {
        isOver = true;
        clearTimeout(timer);
      };
    }, [shown, attempt]);

    if (shown) return <shown.Component {...props} />;
    if (StandIn) return <StandIn {...props} />;
    return failure ? <MissingScreen error={failure.error} onRetry={retry} /> : null;
  }
  return Object.assign(LaterComponent, { preload });
}

function MissingScreen({ error, onRetry }: { error: unknown; onRetry: () => void }) {
  const { t } = useI18n();
  const [isGone, setGone] = useState(false);
  useEffect(() => void isScriptGone(error).then(setGone), [error]);
  if (isGone) {
    return (
      <PlainPage
        icon="refresh-outline"
        status={t("Update required")}
        action={t("Update")}
        onAction={() => void appUpdates.reload()}
      />
    );
  }
  const isOffline = isMissingScript(error);
  return (
    <PlainPage
      icon={isOffline ? "cloud-offline-outline" : "alert-circle-outline"}
      status={isOffline ? t("Could not reach the server") : t("Something went wrong. Try again.")}
      action={t("Try again")}
      prominence="secondary"
      onAction={onRetry}
    />
  );
}
