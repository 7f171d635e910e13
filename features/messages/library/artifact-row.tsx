import { Pressable, StyleSheet, Text, View } from "react-native";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { useI18n } from "#i18n/t.ts";
import { contextMenu } from "#platform/input/context-menu.ts";
import { bareMimeType } from "#shared/composer/attachments.ts";
import { showHiddenCharacters } from "#shared/text/hidden-characters.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useNow } from "#ui/hooks/use-now.ts";
import { formatActivityRelativeTime } from "#ui/texts/activity-labels.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight, typeScale } from "#ui/theme/tokens.ts";
import type { KnownBot } from "../types.ts";
import { type ListedArtifact, mimeBadgeLabel } from "./artifact-library.ts";

interface ArtifactRowProps {
  item: ListedArtifact;
  /** Who made it, where the list holds the files of several. */
  bot: KnownBot | undefined;
  onPress: () => void;
  onLongPress: () => void;
}

export function ArtifactRow({ item, bot, onPress, onLongPress }: ArtifactRowProps) {
  const { t } = useI18n();
  const { foreground, mutedForeground, secondary } = useMobileTokens();
  const muted = { color: mutedForeground };
  const badge = [styles.badge, { color: foreground, backgroundColor: secondary }];
  const name = showHiddenCharacters(item.name);
  const mimeType = bareMimeType(item.mimeType);
  const icon = mimeType === "text/html" ? "code-slash-outline" : "document-text-outline";
  const time = formatActivityRelativeTime(item.createdAt, useNow(20_000), t);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={bot ? `${name}, ${bot.name}` : name}
      accessibilityHint={t("Long press to delete")}
      onPress={onPress}
      onLongPress={onLongPress}
      {...contextMenu(onLongPress)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={[styles.tile, { backgroundColor: secondary }]}>
        <NativeSymbol android={icon} size={16} />
      </View>
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={[styles.name, { color: foreground }]}>
            {name}
          </Text>
          {item.versionCount > 1 ? <Text style={badge}>{`v${item.version}`}</Text> : null}
          <Text style={badge}>{mimeBadgeLabel(mimeType)}</Text>
        </View>
        {item.description ? (
          <Text numberOfLines={1} style={[typeScale.caption, muted]}>
            {item.description}
          </Text>
        ) : null}
        <View style={styles.line}>
          {bot ? (
            <>
              <BotAvatar identity={bot.id} color={bot.color} avatarSet={bot.avatarSet} size={14} />
              <Text numberOfLines={1} style={[styles.botName, muted]}>
                {bot.name}
              </Text>
            </>
          ) : null}
          <Text style={[typeScale.footnote, muted]}>{bot ? `· ${time}` : time}</Text>
        </View>
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    paddingHorizontal: 16,
    paddingVertical: 10,
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
    borderRadius: 12,
  },
  pressed: { opacity: 0.6 },
  tile: { width: 40, height: 40, borderRadius: 10, alignItems: "center", justifyContent: "center" },
  texts: { flex: 1, gap: 2 },
  line: { flexDirection: "row", alignItems: "center", gap: 5 },
  name: { ...typeScale.cardTitle, flexShrink: 1 },
  botName: { ...typeScale.footnote, flexShrink: 1 },
  badge: {
    paddingHorizontal: 6,
    borderRadius: 6,
    flexShrink: 0,
    fontSize: 11,
    lineHeight: 18,
    fontWeight: fontWeight.medium,
  },
});
