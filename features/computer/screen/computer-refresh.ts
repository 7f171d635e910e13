import { serverNow } from "#client/api/server-clock.ts";
import type { ComputerStatus } from "#contract/computers/computer.ts";
import { isRetryableError } from "#shared/net/failures.ts";
import { createTurns } from "#shared/state/turns.ts";
import { SCREEN_URL_RENEW_MS, screenRenewReadAt } from "../page/screen-url.ts";

export { SCREEN_URL_RENEW_MS } from "../page/screen-url.ts";

/** From the end of one refresh to the start of the next. */
const COMPUTER_POLL_MS = 2000;

export interface ComputerRefreshOptions {
  readStatus: () => Promise<ComputerStatus>;
  readScreen: (attempts: number, signal: AbortSignal) => Promise<string | null>;
  onStatus: (status: ComputerStatus) => void;
  onScreen: (url: string | null) => void;
  onScreenError?: (error: unknown) => void;
  /** After each refresh, and after a first one that failed. */
  onReady: () => void;
  onInitialError: (error: unknown) => void;
}

interface RefreshOptions {
  screenAttempts?: number;
  /** A poll asks for the screen's address only when the one it has may be out of date. */
  poll?: boolean;
}

/** When any of these changes, the screen's page may have changed. */
const statusKey = (status: ComputerStatus) =>
  [
    status.state,
    status.mode,
    status.kind,
    status.controlHolder,
    status.controlBotId,
    status.controlSessionId,
    status.screenAvailable,
    status.screenWidth,
    status.screenHeight,
    status.homeRevision,
  ].join("|");

export type ComputerRefresh = ReturnType<typeof createComputerRefresh>;

/** Keeps a computer's status and the address of its screen current. Late answers are dropped. */
export function createComputerRefresh(options: ComputerRefreshOptions) {
  const generations = createTurns();
  const lifetimes = createTurns();
  let isStarted = false;
  let isPaused = false;
  let runningActions = 0;
  let isRefreshing = false;
  let screenRead: AbortController | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let loadedScreen: { key: string; readAt: number } | undefined;

  /** Whatever is under way counts no more. */
  function interrupt() {
    generations.cancel();
    isRefreshing = false;
    screenRead?.abort();
    clearTimeout(timer);
  }

  function armPoll() {
    clearTimeout(timer);
    if (!isStarted || isPaused || runningActions > 0 || isRefreshing) return;
    timer = setTimeout(() => void refresh({ poll: true }).catch(() => {}), COMPUTER_POLL_MS);
  }

  const isScreenCurrent = (status: ComputerStatus) =>
    loadedScreen?.key === statusKey(status) &&
    serverNow() - loadedScreen.readAt < SCREEN_URL_RENEW_MS;

  async function refreshScreen(status: ComputerStatus, attempts: number, isCurrent: () => boolean) {
    screenRead = new AbortController();
    try {
      const url = await options.readScreen(attempts, screenRead.signal);
      if (!isCurrent()) return;
      loadedScreen = { key: statusKey(status), readAt: screenRenewReadAt(url, serverNow()) };
      options.onScreen(url);
    } catch (error) {
      if (isCurrent()) options.onScreenError?.(error);
    }
  }

  /** Resolves with nothing when something newer has begun meanwhile. */
  async function refresh({ screenAttempts = 1, poll = false }: RefreshOptions = {}) {
    if (!isStarted) return undefined;
    interrupt();
    const isCurrent = generations.note();
    isRefreshing = true;
    let goesOn = true;
    try {
      const status = await options.readStatus();
      if (isCurrent()) options.onStatus(status);
      if (isCurrent() && !(poll && isScreenCurrent(status))) {
        await refreshScreen(status, screenAttempts, isCurrent);
      }
      if (!isCurrent()) return undefined;
      options.onReady();
      return status;
    } catch (error) {
      if (!isCurrent()) return undefined;
      goesOn = isRetryableError(error);
      throw error;
    } finally {
      if (isCurrent()) {
        isRefreshing = false;
        if (goesOn) armPoll();
      }
    }
  }

  /** No poll runs until the action is finished. Only `dispose` makes it inactive. */
  function beginAction() {
    const isAlive = isStarted ? lifetimes.note() : () => false;
    let isFinished = false;
    if (isStarted) {
      runningActions += 1;
      interrupt();
    }
    return {
      isActive: isAlive,
      refresh: async (own?: RefreshOptions) =>
        isAlive() && !isFinished ? refresh(own) : undefined,
      finish() {
        if (isFinished || !isAlive()) return;
        isFinished = true;
        runningActions -= 1;
        armPoll();
      },
    };
  }

  return {
    refresh,
    beginAction,
    isActive: () => isStarted,
    /** The next poll asks for a new address. */
    invalidateScreen() {
      loadedScreen = undefined;
    },
    start() {
      isStarted = true;
      isPaused = false;
      const first = refresh();
      const isCurrent = generations.note();
      first.catch((error: unknown) => {
        if (!isCurrent()) return;
        options.onInitialError(error);
        options.onReady();
      });
    },
    dispose() {
      isStarted = false;
      isPaused = false;
      runningActions = 0;
      loadedScreen = undefined;
      lifetimes.cancel();
      interrupt();
    },
    pause() {
      isPaused = true;
      interrupt();
    },
    resume() {
      if (!isStarted || !isPaused) return;
      isPaused = false;
      if (runningActions === 0) refresh().catch(() => {});
    },
  };
}
