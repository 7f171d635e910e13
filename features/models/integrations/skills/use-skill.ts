import { router } from "expo-router";
import { notePlace } from "#client/api/note-place.ts";
import { rpc } from "#client/api/rpc.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import type { AgentSkill } from "#contract/work/skills.ts";
import { useI18n } from "#i18n/t.ts";
import { showHiddenCharacters } from "#shared/text/hidden-characters.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { useSavedForm } from "#ui/saving/use-saved-form.ts";
import { confirmDestructive } from "#ui/settings/confirm-destructive.ts";

const TEMPLATE = `---
name: my-skill
description: What this skill does and when the agent should use it.
---

Steps the agent should follow.
`;

/** Also where the editor was opened by its address, with no list under it. */
const backToList = () => router.dismissTo("/skills");

interface Form {
  /** Undefined until the person has typed. */
  typed: string | undefined;
  /** As the last save left it, or as it was when the person began to type. */
  stored: AgentSkill | undefined;
}

/** The editor of one skill, or of a new one when `skillId` is empty: mount it anew for another. */
export function useSkill(skillId: string) {
  const { t } = useI18n();
  const isNew = skillId === "";
  const load = useLoad((signal) => rpc("agentSkills/get", { skillId }, { signal }), {
    enabled: !isNew,
    when: "once",
    fallback: t("Could not load skill"),
  });
  const saving = useSavedForm<Form>(
    isNew ? `new skill in ${selectedSpaceId()}` : `skill ${skillId}`,
    { typed: undefined, stored: undefined },
    { makesNew: isNew },
  );
  const { typed, stored: skill = load.data } = saving.fields;
  const content = typed ?? (isNew ? TEMPLATE : skill?.content);
  const name = showHiddenCharacters(skill?.name ?? "");
  const isReadOnly = skill?.readOnly ?? false;
  const isChanged = content !== undefined && content.trim() !== "" && content !== skill?.content;

  async function store(hasFocus: () => boolean) {
    if (isNew) {
      await rpc("agentSkills/create", { content });
      if (hasFocus()) backToList();
      else saving.change({ typed: undefined }); // a form below another screen is ready for the next
    } else {
      await update();
    }
  }

  /** Text that was changed elsewhere meanwhile is replaced only after the person has read of it. */
  async function update() {
    const place = notePlace();
    const now = await rpc("agentSkills/get", { skillId }, await place());
    if (now.content !== skill?.content && now.content !== content) {
      saving.change({ stored: now });
      throw new Error(
        t(
          "The instructions were changed elsewhere meanwhile. Save again to replace them with yours.",
        ),
      );
    }
    saving.change({
      stored: await rpc("agentSkills/update", { skillId, content }, await place()),
    });
  }

  async function remove() {
    const title = t("Delete {name}?", { name });
    if (!(await confirmDestructive({ title, action: t("Delete") }))) return;
    await saving.run(
      async (hasFocus) => {
        await rpc("agentSkills/remove", { skillId });
        if (hasFocus()) backToList();
      },
      { fallback: t("Could not delete skill") },
    );
  }

  return {
    load,
    saving,
    title: isNew ? t("New skill") : name,
    /** Undefined while the skill isn't loaded. */
    content,
    setContent: (text: string) => saving.change({ typed: text, stored: skill }),
    isReadOnly,
    canSave: isChanged && !isReadOnly && !saving.isBusy,
    save: () => saving.save(store, { fallback: t("Could not save skill") }),
    remove,
  };
}
