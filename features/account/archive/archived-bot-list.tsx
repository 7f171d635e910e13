import { StyleSheet, View } from "react-native";
import type { Bot } from "#contract/bots/bot.ts";
import type { Group } from "#contract/bots/groups.ts";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { useI18n } from "#i18n/t.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { MenuRow } from "#ui/settings/menu-rows.tsx";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";

interface ArchivedBotListProps {
  bots: readonly Bot[];
  groups: readonly Group[];
  pending: boolean;
  onOpen: (bot: Bot) => void;
  onRestore: (bot: Bot) => void;
  onDelete: (bot: Bot) => void;
  onRestoreGroup: (group: Group) => void;
}

const PICTURE_SIZE = 32;

/** A tap opens a bot's chat, so its menu takes a long press. A group has only its menu. */
export function ArchivedBotList({ bots, groups, pending, ...on }: ArchivedBotListProps) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  const restore = { title: t("Restore"), attributes: { disabled: pending } };
  return (
    <SettingsGroup>
      {bots.map((bot) => (
        <MenuRow
          key={bot.id}
          title={bot.name}
          leading={
            <View aria-hidden style={styles.picture}>
              <BotAvatar
                color={bot.color}
                avatarSet={bot.avatarSet}
                identity={bot.id}
                size={PICTURE_SIZE}
              />
            </View>
          }
          chevron
          disabled={pending}
          dimmed={pending}
          onPress={() => on.onOpen(bot)}
          actions={[
            { ...restore, onPress: () => on.onRestore(bot) },
            {
              title: t("Delete"),
              attributes: { destructive: true, disabled: pending },
              onPress: () => on.onDelete(bot),
            },
          ]}
        />
      ))}
      {groups.map((group) => (
        <MenuRow
          key={group.id}
          title={group.name}
          accessibilityLabel={`${group.name}, ${t("Group")}`}
          leading={
            <View style={styles.picture}>
              <NativeSymbol
                ios="person.2"
                android="people-outline"
                size={24}
                color={mutedForeground}
              />
            </View>
          }
          dimmed={pending}
          actions={[{ ...restore, onPress: () => on.onRestoreGroup(group) }]}
        />
      ))}
    </SettingsGroup>
  );
}

const styles = StyleSheet.create({
  picture: {
    width: PICTURE_SIZE,
    height: PICTURE_SIZE,
    alignItems: "center",
    justifyContent: "center",
  },
});
