import { router } from "expo-router";
import { rpc } from "#client/api/rpc.ts";
import { type GroupChanges, updateGroup } from "#client/chats/chat-operations.ts";
import { chatRpc } from "#client/chats/chat-rpc.ts";
import type { Group } from "#contract/bots/groups.ts";
import { useI18n } from "#i18n/t.ts";
import { errorStatus } from "#shared/net/failures.ts";
import { leaveScreen } from "#ui/frame/leave-screen.ts";
import { useFocusNote } from "#ui/hooks/use-focus-note.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { confirmDeleteGroup } from "#ui/saving/delete-chat.ts";
import { useSavedForm } from "#ui/saving/use-saved-form.ts";
import { isGroupSize, loadCandidateBots } from "./candidate-bots.ts";

const memberIds = (group: Group | undefined) => group?.members.map(({ botId }) => botId) ?? [];

/** What the person has changed. */
interface Form {
  name: string | undefined;
  selected: string[] | undefined;
  /** The members that `selected` began from. */
  expected: string[] | undefined;
  /** What each save that has failed has sent: the server may have stored it all the same. */
  tried: GroupChanges[];
  /** As the last save left it. */
  stored: Group | undefined;
}

const unchanged: Form = {
  name: undefined,
  selected: undefined,
  expected: undefined,
  tried: [],
  stored: undefined,
};

/** For one group: mount it anew for another. */
export function useGroupSettings(groupId: string) {
  const { t } = useI18n();
  const noteFocus = useFocusNote();
  const saving = useSavedForm(`group ${groupId}`, unchanged, {
    resume: (left) => ({ ...left, stored: undefined }), // it is loaded anew
  });
  const load = useLoad(
    async (signal) => {
      const [groups, bots] = await Promise.all([
        rpc("groups/list", {}, { signal }),
        loadCandidateBots(signal),
      ]);
      return { group: findGroup(groups), bots };
    },
    { when: "once", fallback: t("Could not load group") },
  );
  const { tried, stored: group = load.data?.group } = saving.fields;
  const members = memberIds(group);
  const { name = group?.name ?? "", selected = members, expected = members } = saving.fields;
  const wasSent = (field: keyof GroupChanges) => tried.some((changes) => field in changes);

  function findGroup(groups: Group[]): Group {
    const found = groups.find(({ id }) => id === groupId);
    if (!found) throw new Error(t("Group not found"));
    return found;
  }

  async function update(loaded: Group, changes: GroupChanges): Promise<Group> {
    const wanted = [...tried, changes];
    saving.change({ tried: wanted });
    try {
      return await updateGroup(loaded, changes);
    } catch (failure) {
      if (errorStatus(failure) !== 409) throw failure;
      const current = findGroup(await chatRpc(loaded.spaceId, "groups/list", {}));
      const expectedBotIds = memberIds(current);
      if (wanted.some(({ botIds }) => botIds?.join() === expectedBotIds.join())) {
        return updateGroup(current, { ...changes, expectedBotIds });
      }
      // The members were changed on another device, whose change would be undone.
      saving.change({ ...unchanged, name: saving.read().fields.name, stored: current });
      throw failure;
    }
  }

  function save() {
    if (!group) return;
    const hasNewName = wasSent("name") || name.trim() !== group.name;
    // Their order counts: the first one answers when nobody is mentioned.
    const hasNewMembers = wasSent("botIds") || selected.join() !== members.join();
    const changes = {
      ...(hasNewName && { name: name.trim() }),
      ...(hasNewMembers && { botIds: selected, expectedBotIds: expected }),
    };
    void saving.save(
      async (hasFocus) => {
        if (Object.keys(changes).length > 0) {
          saving.change({ ...unchanged, stored: await update(group, changes) });
        }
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
    setSelected: (botIds: string[]) => saving.change({ selected: botIds, expected }),
    error: saving.error,
    isSaving: saving.isBusy,
    canSave: name.trim() !== "" && isGroupSize(selected) && !saving.isBusy,
    save,
    remove,
  };
}
