import { useI18n } from "#i18n/t.ts";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsEmpty, SettingsFailure, SettingsLoading } from "#ui/settings/settings-status.tsx";
import { ArchivedBotList } from "./archived-bot-list.tsx";
import { useArchive } from "./use-archive.ts";

export function ArchivedBots() {
  const { t } = useI18n();
  const { bots, groups, error, reload, pending, restore, remove, open } = useArchive();
  const isEmpty = error === undefined && groups.length === 0 && bots?.length === 0;
  return (
    <SettingsPage>
      {error === undefined ? null : (
        <SettingsFailure message={error} label={t("Try again.")} onRetry={() => void reload()} />
      )}
      {error === undefined && bots === null ? <SettingsLoading /> : null}
      {isEmpty ? <SettingsEmpty icon="archive-outline" text={t("No archived chats")} /> : null}
      <ArchivedBotList
        bots={bots ?? []}
        groups={groups}
        pending={pending}
        onOpen={(bot) => void open(bot)}
        onRestore={(bot) => void restore("bot", bot)}
        onDelete={(bot) => void remove(bot)}
        onRestoreGroup={(group) => void restore("group", group)}
      />
    </SettingsPage>
  );
}
