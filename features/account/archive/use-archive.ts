import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { restoreChat } from "#client/chats/chat-operations.ts";
import { errorText } from "#client/errors/error-text.ts";
import { showFailure } from "#client/errors/show-failure.ts";
import { selectSpace } from "#client/session/space.ts";
import { type ArchivedChats, loadAllArchivedChats } from "#client/stores/archived-chats.ts";
import { addToSearchInbox, searchInboxSession } from "#client/stores/search-inbox.ts";
import type { Bot } from "#contract/bots/bot.ts";
import type { Group } from "#contract/bots/groups.ts";
import { useI18n } from "#i18n/t.ts";
import { openChat } from "#ui/frame/open-chat.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { useFocusNote } from "#ui/hooks/use-focus-note.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { confirmDeleteBot } from "#ui/saving/delete-chat.ts";
import { useArchiveChanges } from "./use-archive-changes.ts";

/** The archived chats of all spaces. */
export function useArchive() {
  const { t } = useI18n();
  const noteFocus = useFocusNote();
  const { isBusy, run } = useAction();
  const archive = useLoad(loadKeepingFailedLists);
  useArchiveChanges(archive.reload);

  function forget(id: string) {
    const isOther = (chat: Bot | Group) => chat.id !== id;
    archive.set(
      (last) =>
        last && {
          ...last,
          bots: last.bots?.filter(isOther) ?? null,
          groups: last.groups?.filter(isOther) ?? null,
        },
    );
  }

  const restore = (kind: "bot" | "group", chat: Bot | Group) =>
    run(() => restoreChat(kind, chat).then(() => forget(chat.id)), {
      alert: kind === "bot" ? t("Could not restore bot") : t("Could not update chat"),
    });

  async function remove(bot: Bot) {
    if (isBusy) return;
    const hasFocus = noteFocus();
    await captureApiRequestContext(bot.spaceId).then(
      (context) => hasFocus() && confirmDeleteBot(bot, () => forget(bot.id), undefined, context),
      (failure: unknown) => showFailure(t("Could not delete bot"), failure),
    );
  }

  async function showReadOnly(bot: Bot, hasFocus: () => boolean) {
    const session = searchInboxSession();
    if (bot.spaceId && !(await selectSpace(bot.spaceId))) {
      throw new Error(t("Could not switch spaces"));
    }
    await rpc("threads/get", { botId: bot.id });
    if (!hasFocus()) return;
    // The thread's header looks its bot up there, and the inbox lists no archived one.
    addToSearchInbox({ kind: "bot", bot }, session);
    openChat({ botId: bot.id, name: bot.name, spaceId: bot.spaceId, readOnly: true });
  }

  function open(bot: Bot): Promise<void> {
    return run((hasFocus) =>
      showReadOnly(bot, hasFocus).catch((failure: unknown) => {
        if (!hasFocus()) return;
        showFailure(t("Could not load bot"), failure, [
          { text: t("Cancel"), style: "cancel" },
          { text: t("Try again."), onPress: () => void (hasFocus() && open(bot)) },
        ]);
      }),
    );
  }

  const { data } = archive;
  return {
    /** Null until they have loaded. */
    bots: data?.bots ?? null,
    groups: data?.groups ?? [],
    error: data && "error" in data ? errorText(data.error, t("Could not load chats")) : undefined,
    reload: archive.reload,
    pending: isBusy,
    restore,
    remove,
    open,
  };
}

async function loadKeepingFailedLists(signal: AbortSignal, last: ArchivedChats | undefined) {
  const loaded = await loadAllArchivedChats(signal);
  return {
    ...loaded,
    bots: loaded.bots ?? last?.bots ?? null,
    groups: loaded.groups ?? last?.groups ?? null,
  };
}
