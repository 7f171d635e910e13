import { t } from "#i18n/t.ts";
import type { IdentityLabels } from "#shared/text/display-names.ts";

/** Stand in for names that nobody has given. Made anew for each use, as the language may change. */
export const identityLabels = (): IdentityLabels => ({
  bot: t("Bot"),
  group: t("Group"),
  space: t("Space"),
  chats: t("Chats"),
  routine: t("Routine"),
  member: t("Member"),
  subagent: t("subagent"),
  owner: t("Owner"),
});
