/*
 * Asks before a bot or a group is deleted, and sends the request only from a destructive button.
 * Both functions return at once, long before the server answers, so a caller learns of success
 * through `onDeleted` alone. A failed request ends in an alert instead and never reaches that
 * callback.
 */
import type { ApiRequestContext } from "#client/api/request-context.ts";
import type { RpcOptions } from "#client/api/rpc.ts";
import { removeBot, removeGroup } from "#client/chats/chat-operations.ts";
import { showFailure } from "#client/errors/show-failure.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";

interface NamedChat {
  id: string;
  name: string;
}

/** Asks first, also what should become of the bot's memories. */
export function confirmDeleteBot(
  { id, name }: NamedChat,
  onDeleted: () => void,
  /** A failure is told only while this holds: by default always, wherever the person is by then. */
  isCurrent: () => boolean = () => true,
  requestContext?: ApiRequestContext,
): void {
  // Without a request context the options stay empty, so recovery of the space's authorization is
  // skipped only for a caller that passes one.
  const options: RpcOptions = requestContext ? { requestContext, skipSpaceAuthRecovery: true } : {};

  async function remove(deleteMemories: boolean) {
    try {
      await removeBot(id, deleteMemories, options);
    } catch (error) {
      // Once `isCurrent` gives false the error is dropped silently, and `onDeleted` isn't called
      // either.
      if (isCurrent()) showFailure(t("Could not delete bot"), error);
      return;
    }
    // Outside the `try`, so that an error thrown by the callback isn't told as a failed deletion.
    onDeleted();
  }

  showAlert(
    t("Delete {name}?", { name }),
    t(
      "Its conversation, files, and routines will be permanently deleted. What should happen to its memories?",
    ),
    [
      { text: t("Cancel"), style: "cancel" },
      { text: t("Keep memories"), style: "destructive", onPress: () => void remove(false) },
      { text: t("Delete memories too"), style: "destructive", onPress: () => void remove(true) },
    ],
  );
}

export function confirmDeleteGroup({ id, name }: NamedChat, onDeleted: () => void): void {
  async function remove() {
    try {
      await removeGroup(id);
    } catch (error) {
      showFailure(t("Could not delete group"), error);
      return;
    }
    onDeleted();
  }

  showAlert(t("Delete {name}?", { name }), t("Bots and their own chats stay."), [
    { text: t("Cancel"), style: "cancel" },
    { text: t("Delete"), style: "destructive", onPress: () => void remove() },
  ]);
}
