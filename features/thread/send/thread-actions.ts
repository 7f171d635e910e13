/*
 * Stops a thread's work, answers a bot's question and sets reactions, each through one server call
 * followed by a refresh of the thread. All three first ask targetOf for an address and send
 * nothing without one. Since the person may open another chat during a call, the screen is asked
 * again whether it still shows this one before errors or fresh data are put on it.
 */
import { rpc } from "#client/api/rpc.ts";
import { errorText } from "#client/errors/error-text.ts";
import { showFailure } from "#client/errors/show-failure.ts";
import type { MessageReaction } from "#contract/reactions.ts";
import type { LoginFieldInput } from "#contract/tools/logins.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { newClientId } from "#shared/composer/client-id.ts";
import { isRetryableError } from "#shared/net/failures.ts";
import { QUESTION_ANSWERED_ERROR } from "#shared/runs/send-errors.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { chatAddress } from "#shared/thread/thread-target.ts";
import type { ThreadSendOptions } from "./types.ts";

type Screen = Pick<
  ThreadSendOptions,
  "botId" | "groupId" | "readOnly" | "isCurrentTarget" | "refresh"
>;

/** Nothing in a thread that can only be read, or before the screen has one. */
export const targetOf = ({ readOnly, ...thread }: Pick<Screen, "botId" | "groupId" | "readOnly">) =>
  readOnly ? undefined : chatAddress(thread);

/** Never fails: the person has been told. */
export async function stopThread(
  screen: Screen & { setError: (text: string) => void },
): Promise<void> {
  const target = targetOf(screen);
  if (!target) return;
  const { botId, groupId, isCurrentTarget, setError } = screen;
  // Compares the ids held when the stop began with what the screen shows by the time this is
  // called.
  const isCurrent = () => isCurrentTarget(botId, groupId);
  try {
    await rpc("threads/stop", target);
  } catch (error) {
    if (isCurrent()) showFailure(t("Failed to stop work"), error);
    // Without this return a failed stop would go on to the refresh, whose error text claims that
    // work stopped.
    return;
  }
  try {
    await screen.refresh();
  } catch (error) {
    const detail = errorText(error, t("Failed to refresh"));
    const text = t("Work stopped, but the thread could not refresh: {detail}", { detail });
    if (isCurrent()) setError(text);
  }
}

/** Fails when the answer has not arrived. The card that it belongs to says so. */
export async function answerThreadMessage(
  screen: Screen & { markRead: () => void; rpc?: typeof rpc },
  message: LoadedMessage,
  answer: string,
  fields?: readonly LoginFieldInput[],
  dismiss?: boolean,
): Promise<void> {
  const target = targetOf(screen);
  // A message without a run has nothing to answer, so the call ends without an error and without a
  // request.
  if (!target || !message.runId) return;
  const call = screen.rpc ?? rpc;
  // Comes before the request, so the thread counts as read even if the answer then fails.
  screen.markRead();
  try {
    await call("threads/answer", {
      ...target,
      runId: message.runId,
      messageId: message.id,
      answer,
      ...(fields && { fields: [...fields] }),
      ...(dismiss && { dismiss: true }),
    });
  } catch (error) {
    // The card then shows that answer, and has no place for an error.
    if (isRetryableError(error) || !(await isAnswered(screen, message))) throw error;
    // Reached only when the error isn't retryable and a reloaded thread shows the question as
    // answered. A retryable error is thrown on at once, without that reload.
    showAlert(t(QUESTION_ANSWERED_ERROR));
    return;
  }
  // The answer has arrived by now, so a failed refresh is swallowed: a rejection would tell the
  // card otherwise.
  if (screen.isCurrentTarget(screen.botId, screen.groupId)) await screen.refresh().catch(() => {});
}

/** Another person or device may have been quicker. */
async function isAnswered({ refresh }: Screen, { id }: LoadedMessage): Promise<boolean> {
  // A failed refresh leaves no messages to look through, which counts as unanswered, and the
  // caller throws its first error.
  const thread = await refresh().catch(() => undefined);
  const blocks = thread?.messages.find((message) => message.id === id)?.blocks ?? [];
  return blocks.some((block) => block.kind === "ask" && block.status === "answered");
}

/** True when the server took it. */
export async function reactToMessage(
  screen: Screen,
  message: LoadedMessage,
  reaction: MessageReaction,
): Promise<boolean> {
  const target = targetOf(screen);
  if (!target) return false;
  const isCurrent = () => screen.isCurrentTarget(screen.botId, screen.groupId);
  try {
    const clientNonce = newClientId();
    const input = { ...target, messageId: message.id, reaction, clientNonce };
    const { runIds } = await rpc("threads/react", input);
    // A refresh that fails here must not reach the catch below, which would report an accepted
    // reaction as failed.
    if (runIds && isCurrent()) await screen.refresh().catch(() => {});
    return true;
  } catch (error) {
    if (isCurrent()) showFailure(t("Could not update reaction"), error);
    return false;
  }
}
