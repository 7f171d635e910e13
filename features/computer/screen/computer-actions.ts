import { errorText } from "#client/errors/error-text.ts";
import { computerBootErrorDetail } from "#client/errors/load-failure.ts";
import { showFailure } from "#client/errors/show-failure.ts";
import { noteSession } from "#client/session/note-session.ts";
import type { ComputerMode } from "#contract/bots/bot.ts";
import type { ComputerReleaseReason } from "#contract/computers/computer.ts";
import { t } from "#i18n/t.ts";
import { isNetworkFailure } from "#shared/net/failures.ts";
import { SCREEN_URL_OPEN_ATTEMPTS } from "../page/read-screen-url.ts";
import type { ComputerCalls } from "./computer-calls.ts";
import type { ComputerRefresh } from "./computer-refresh.ts";
import { type ComputerState, holdsControl, isRunning } from "./computer-state.ts";

export interface ComputerParts {
  read: () => ComputerState;
  change: (changes: Partial<ComputerState>) => void;
  calls: ComputerCalls;
  controller: ComputerRefresh;
}

const isTimeout = (error: unknown) => error instanceof Error && error.name === "TimeoutError";

/** For the failure of something that the person doesn't wait for on the screen. */
function noteForAlert() {
  const isSameSession = noteSession();
  return (title: string, error: unknown) => {
    if (isSameSession()) showFailure(title, error);
  };
}

/** What a person does with a computer. None of them fails: each puts its failure into the state. */
export function computerActions(parts: ComputerParts, onSwitched: () => void) {
  const { read, change, calls, controller } = parts;
  const isInControl = () => holdsControl(read().status, read().botId);

  /** True when the computer is up and its screen has been asked for. */
  async function bootComputer({ takeControl = false, showProgress = false }): Promise<boolean> {
    const { isTakingControl, modeSwitches } = read();
    if (!controller.isActive() || (takeControl && (isTakingControl || modeSwitches > 0))) {
      return false;
    }
    const action = controller.beginAction();
    let isBootOpen = !isRunning(read());
    const isShown = showProgress && isBootOpen;
    if (isShown) change({ bootsShown: read().bootsShown + 1 });
    if (isShown || takeControl) change({ error: null });
    if (takeControl) change({ isTakingControl: true });
    change({ hasBootFailed: false });
    try {
      if (isBootOpen) await calls.boot();
      isBootOpen = false;
      if (takeControl && action.isActive()) await calls.takeover();
      await action.refresh({ screenAttempts: SCREEN_URL_OPEN_ATTEMPTS });
      if (!action.isActive()) return false;
      change({ error: null });
      return true;
    } catch (error) {
      if (!action.isActive()) return false;
      change({ isErrorOffline: isNetworkFailure(error) });
      if (!isBootOpen) {
        const fallback = t("Could not open computer");
        change({ error: isTimeout(error) ? t("Request timed out") : errorText(error, fallback) });
      } else if (!isTimeout(error)) {
        // After a time-out the server may still be booting, which the next poll shows.
        change({ error: computerBootErrorDetail(error), hasBootFailed: true });
      }
      return false;
    } finally {
      if (isShown && action.isActive()) change({ bootsShown: read().bootsShown - 1 });
      if (takeControl && action.isActive()) change({ isTakingControl: false });
      action.finish();
    }
  }

  async function openComputer({ takeControl = false }) {
    const earlierError = read().screenError;
    const isUp = await bootComputer({
      takeControl: takeControl && !isInControl(),
      showProgress: true,
    });
    if (!isUp || !controller.isActive()) return;
    // An error from before gets another try. One of this very read shows in the window.
    const { screenError } = read();
    change({ isWindowOpen: true, screenError: screenError === earlierError ? null : screenError });
  }

  async function releaseComputer(reason?: ComputerReleaseReason) {
    if (!controller.isActive() || read().isReleasing) return;
    const action = controller.beginAction();
    const tellWhoLeft = noteForAlert();
    change({ isReleasing: true, error: null });
    try {
      await calls.release(reason);
      // The address of a controlled screen ends with the lease, so the preview waits for the next.
      if (action.isActive()) change({ isWindowOpen: false, url: null });
      await action.refresh().catch(() => {});
    } catch (error) {
      const fallback = t("Could not continue");
      const isErrorOffline = isNetworkFailure(error);
      if (action.isActive()) change({ error: errorText(error, fallback), isErrorOffline });
      else tellWhoLeft(fallback, error);
    }
    change({ isReleasing: false });
    action.finish();
  }

  async function setComputerMode(mode: ComputerMode) {
    const { status, modeSwitches } = read();
    if (!controller.isActive() || mode === status?.mode) return;
    const action = controller.beginAction();
    const isSameSession = noteSession();
    const tellWhoLeft = noteForAlert();
    change({ modeSwitches: modeSwitches + 1, error: null });
    try {
      if (isInControl()) await calls.release(status?.takeoverRequested ? "skipped" : undefined);
      // Whoever has left the screen meanwhile still wants the other computer.
      if (!isSameSession()) return;
      await calls.setMode(mode);
      if (!action.isActive()) return;
      change({ status: null, url: null });
      onSwitched();
      await action.refresh();
    } catch (error) {
      const fallback = t("Could not switch computer");
      const isErrorOffline = isNetworkFailure(error);
      if (action.isActive()) change({ error: errorText(error, fallback), isErrorOffline });
      else tellWhoLeft(fallback, error);
    } finally {
      if (action.isActive()) change({ modeSwitches: read().modeSwitches - 1 });
      action.finish();
    }
  }

  return { bootComputer, openComputer, releaseComputer, setComputerMode };
}
