/*
 * Asks before a connection is removed, naming it in the title, and resolves to true on consent.
 */
import { t } from "#i18n/t.ts";
import { confirmDestructive } from "#ui/settings/confirm-destructive.ts";

export const confirmDisconnect = (name: string): Promise<boolean> =>
  confirmDestructive({
    title: t("Disconnect {name}?", { name }),
    message: t("This removes the connection from every space."),
    action: t("Disconnect"),
  });
