import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { random } from "#platform/device/random.ts";
import { announce } from "#platform/input/announce.ts";
import { appState } from "#platform/runtime/app-state.ts";
import { installUuidSource } from "#shared/composer/client-id.ts";
import { errorStatus } from "#shared/net/failures.ts";
import { isModelRequiredSendError } from "#shared/runs/send-errors.ts";
import { isServerReachable, subscribeServerReachable } from "../api/reachability.ts";
import { captureApiRequestContext } from "../api/request-context.ts";
import { rpc } from "../api/rpc.ts";
import { isPasswordChanging } from "../api/session-rejection.ts";
import { errorText } from "../errors/error-text.ts";
import { noteSession } from "../session/note-session.ts";
import { loadSessionToken } from "../session/session.ts";
import { onSpaceSelected } from "../session/space.ts";
import { sendWaitingMessages } from "./drain.ts";
import { outboxDisk } from "./outbox-disk.ts";
import { currentOutboxScope, prepareUnsentSends } from "./outbox-scope.ts";
import { configureUnsentSends, saveUnsentSends } from "./outbox.ts";
import { TokenMissing } from "./state-after-failure.ts";
import { giveBackStrandedSends, isOffered } from "./stranded-sends.ts";
import { isOutboxStorageFailure, type UnsentSend, type UnsentSendsAdapter } from "./unsent-send.ts";

export type OpenModelSettings = (route: "/(settings)/models") => void;

let openRoute: OpenModelSettings = () => {};

export const openModelSettings = (): void => openRoute("/(settings)/models");

export const deliveryAdapter: UnsentSendsAdapter = {
  /** Goes out with the space in which the message was written, whichever is selected now. */
  async request(procedure, input, options, spaceId) {
    const isSameToken = noteSession();
    try {
      const requestContext = await captureApiRequestContext(spaceId);
      // A key store that can't be read now gives no token. Without one the server would refuse the
      // message, and what is refused can't be sent again.
      if (!requestContext.headers["authorization"]) throw new TokenMissing();
      return await rpc<string>(procedure, input, { ...options, requestContext });
    } catch (cause) {
      // A new password ends the old token, so that the server refuses what is on its way.
      throw isPasswordChanging() || !isSameToken() ? new TokenMissing("", { cause }) : cause;
    }
  },
  serverReachable: isServerReachable,
  scope: currentOutboxScope,
  disk: outboxDisk,
  errorText: (failure) => sendErrorText(failure, t("Failed to send message")),
  notDelivered: (entry, failure) => void tellUndelivered(entry, failure),
};

export const sendErrorText = (failure: unknown, fallback?: string): string =>
  isOutboxStorageFailure(failure)
    ? t("This device could not store the message. Free up some space and try again.")
    : errorText(failure, fallback);

installUuidSource(() => random.uuid());
configureUnsentSends(deliveryAdapter);

async function tellUndelivered(entry: UnsentSend, failure: unknown) {
  const cause = failure instanceof Error ? failure.cause : undefined;
  const status = errorStatus(failure) ?? errorStatus(cause);
  // The server refuses a message to a deleted space as if nobody were signed in.
  if (status === 401 || status === 404) await giveBackStrandedSends().catch(() => {});
  if (isOffered(entry)) return;
  const { error, imageConfirmation } = entry;
  if (isModelRequiredSendError(error)) {
    showAlert(t("Add an AI model to keep chatting"), undefined, [
      { text: t("Not Now"), style: "cancel" },
      { text: t("Add Model"), onPress: openModelSettings },
    ]);
  } else if (imageConfirmation) {
    // The bubble asks whether to send the images as files, which only those hear who find it.
    announce([t("Failed to send message"), error].filter(Boolean).join(". "));
  } else {
    showAlert(t("Failed to send message"), error);
  }
}

/**
 * Sends what waits: now, whenever the server can be reached again or another space is selected, and
 * whenever the app comes back, then even when the server seemed out of reach. Returns what stops it.
 */
export function startUnsentSends(open?: OpenModelSettings): () => void {
  if (open) openRoute = open;
  let isStopped = false;

  async function deliver(isForced: boolean) {
    try {
      if (!(await loadSessionToken())) return; // nobody has signed in
      await prepareUnsentSends();
      if (!isStopped) await sendWaitingMessages(isForced);
      if (!isStopped) await giveBackStrandedSends();
    } catch {
      // The messages stay where they are, and the next occasion tries again.
    }
  }

  void deliver(false);
  const stops = [
    subscribeServerReachable(() => {
      if (isServerReachable()) void deliver(false);
    }),
    // The selected one may have been deleted. And what began under another selection has failed.
    onSpaceSelected(() => void deliver(false)),
    appState.onChange((state) => {
      if (state !== "active") return;
      void saveUnsentSends();
      void deliver(true);
    }),
  ];
  return () => {
    isStopped = true;
    for (const stop of stops) stop();
  };
}
