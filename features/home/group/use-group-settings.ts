import { router } from "expo-router";
import { HttpError } from "#client/api/http-error.ts";
import { rpc } from "#client/api/rpc.ts";
import { type GroupChanges, updateGroup } from "#client/chats/chat-operations.ts";
import type { Group } from "#contract/bots/groups.ts";
import { useI18n } from "#i18n/t.ts";
import { leaveScreen } from "#ui/frame/leave-screen.ts";
import { useFocusNote } from "#ui/hooks/use-focus-note.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { confirmDeleteGroup } from "#ui/saving/delete-chat.ts";
import { useSavedForm } from "#ui/saving/use-saved-form.ts";
import { isGroupSize, loadCandidateBots } from "./candidate-bots.ts";

const memberIds = (group: Group | undefined) => group?.members.map(({ botId }) => botId) ?? [];

/** The order of the members counts: the first one answers when nobody is mentioned. */
function groupChanges(
  group: Group,
  name: string,
  botIds: string[],
  expectedBotIds = memberIds(group),
): GroupChanges | undefined {
  const changes = {
    ...(name !== group.name && { name }),
    ...(botIds.join() !== memberIds(group).join() && { botIds, expectedBotIds }),
  };
  return Object.keys(changes).length === 0 ? undefined : changes;
}

/** What the person has changed. */
interface Form {
  name: string | undefined;
  selected: string[] | undefined;
  /** The members that `selected` began from. */
  expected: string[] | undefined;
}

/** For one group: mount it anew for another. */
export function useGroupSettings(groupId: string) {
  const { t } = useI18n();
  const noteFocus = useFocusNote();
  const saving = useSavedForm<Form>(`group ${groupId}`, {
    name: undefined,
    selected: undefined,
    expected: undefined,
  });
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
  const { name = group?.name ?? "", selected = memberIds(group), expected } = saving.fields;

  async function update(loaded: Group, changes: GroupChanges) {
    try {
      await updateGroup(loaded, changes);
    } catch (failure) {
      // The members were changed on another device, whose change would be undone.
      if (failure instanceof HttpError && failure.status === 409) {
        await load.reload();
        saving.change({ selected: undefined, expected: undefined });
      }
      throw failure;
    }
  }

  function save() {
    if (!group) return;
    const changes = groupChanges(group, name.trim(), selected, expected);
    void saving.save(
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
    setName: (text: string) => saving.change({ name: text }),
    selected,
    setSelected: (botIds: string[]) =>
      saving.change({ selected: botIds, expected: expected ?? memberIds(group) }),
    error: saving.error,
    isSaving: saving.isBusy,
    canSave: name.trim() !== "" && isGroupSize(selected) && !saving.isBusy,
    save,
    remove,
  };
}
