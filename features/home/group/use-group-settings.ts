import { router } from "expo-router";
import { useState } from "react";
import { HttpError } from "#client/api/http-error.ts";
import { rpc } from "#client/api/rpc.ts";
import { type GroupChanges, updateGroup } from "#client/chats/chat-operations.ts";
import type { Group } from "#contract/bots/groups.ts";
import { useI18n } from "#i18n/t.ts";
import { leaveScreen } from "#ui/frame/leave-screen.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { useFocusNote } from "#ui/hooks/use-focus-note.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { confirmDeleteGroup } from "#ui/saving/delete-chat.ts";
import { isGroupSize, loadCandidateBots } from "./candidate-bots.ts";

const memberIds = (group: Group | undefined) => group?.members.map(({ botId }) => botId) ?? [];

/** The order of the members counts: the first one answers when nobody is mentioned. */
function groupChanges(group: Group, name: string, botIds: string[]): GroupChanges | undefined {
  const expectedBotIds = memberIds(group);
  const changes = {
    ...(name !== group.name && { name }),
    ...(botIds.join() !== expectedBotIds.join() && { botIds, expectedBotIds }),
  };
  return Object.keys(changes).length === 0 ? undefined : changes;
}

/** For one group: mount it anew for another. */
export function useGroupSettings(groupId: string) {
  const { t } = useI18n();
  const noteFocus = useFocusNote();
  const saving = useAction();
  const load = useLoad(
    async (signal) => {
      const [groups, bots] = await Promise.all([
        rpc("groups/list", {}, { signal }),
        loadCandidateBots(signal),
      ]);
      const found = groups.find(({ id }) => id === groupId);
      if (!found) throw new Error(t("Group not found"));
      return { group: found, bots };
    },
    { when: "once", fallback: t("Could not load group") },
  );
  const group = load.data?.group;
  const [name = group?.name ?? "", setName] = useState<string>();
  const [selected = memberIds(group), setSelected] = useState<string[]>();

  async function update(loaded: Group, changes: GroupChanges) {
    try {
      await updateGroup(loaded, changes);
    } catch (failure) {
      // The members were changed on another device, whose change would be undone.
      if (failure instanceof HttpError && failure.status === 409) {
        await load.reload();
        setSelected(undefined);
      }
      throw failure;
    }
  }

  function save() {
    if (!group) return;
    const changes = groupChanges(group, name.trim(), selected);
    void saving.run(
      async (hasFocus) => {
        if (changes) await update(group, changes);
        if (hasFocus()) leaveScreen();
      },
      { fallback: t("Could not save group") },
    );
  }

  function remove() {
    if (!group) return;
    const hasFocus = noteFocus();
    confirmDeleteGroup(group, () => {
      // The group's own chat lies below this screen, and has to go too.
      if (hasFocus()) router.dismissTo("/");
    });
  }

  return {
    load,
    name,
    setName,
    selected,
    setSelected,
    error: saving.error,
    isSaving: saving.isBusy,
    canSave: name.trim() !== "" && isGroupSize(selected) && !saving.isBusy,
    save,
    remove,
  };
}
