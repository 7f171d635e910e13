import { router } from "expo-router";
import { useState } from "react";
import { rpc } from "#client/api/rpc.ts";
import { useI18n } from "#i18n/t.ts";
import { showHiddenCharacters } from "#shared/text/hidden-characters.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { confirmDestructive } from "#ui/settings/confirm-destructive.ts";

const TEMPLATE = `---
name: my-skill
description: What this skill does and when the agent should use it.
---

Steps the agent should follow.
`;

/** Also where the editor was opened by its address, with no list under it. */
const backToList = () => router.dismissTo("/skills");

/** The editor of one skill, or of a new one when `skillId` is empty. */
export function useSkill(skillId: string) {
  const { t } = useI18n();
  const isNew = skillId === "";
  const load = useLoad((signal) => rpc("agentSkills/get", { skillId }, { signal }), {
    key: skillId,
    enabled: !isNew,
    when: "once",
    fallback: t("Could not load skill"),
  });
  const skill = load.data;
  const name = showHiddenCharacters(skill?.name ?? "");
  const saving = useAction();

  const [typed, setTyped] = useState<{ skillId: string; text: string }>();
  const given = isNew ? TEMPLATE : skill?.content;
  const content = typed?.skillId === skillId ? typed.text : given;
  const isReadOnly = skill?.readOnly ?? false;
  const isChanged = content !== undefined && content.trim() !== "" && content !== skill?.content;

  async function store(hasFocus: () => boolean) {
    if (isNew) {
      await rpc("agentSkills/create", { content });
      if (hasFocus()) backToList();
    } else {
      const updated = await rpc("agentSkills/update", { skillId, content });
      load.set(() => updated);
    }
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
    setContent: (text: string) => setTyped({ skillId, text }),
    isReadOnly,
    canSave: isChanged && !isReadOnly && !saving.isBusy,
    save: () => saving.run(store, { fallback: t("Could not save skill") }),
    remove,
  };
}
