/*
 * Draws the runs of a space as two lists, headed "Now" and "Recent", and leaves out a heading
 * whose list is empty. Each run becomes a conversation row built from the run's own names, status
 * and texts. The bots of the space only add colour and avatar set, found by the run's bot id. A
 * press goes from the row back to the section, which opens the chat that the run belongs to.
 */
import { useId, useMemo } from "react";
import { Text, View } from "react-native";
import type { SpaceBot } from "#contract/bots/spaces.ts";
import type { RunActivityRow } from "#contract/messages/runs.ts";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { useI18n } from "#i18n/t.ts";
import { openChat } from "#ui/frame/open-chat.ts";
import { useNow } from "#ui/hooks/use-now.ts";
import { activityStatusLabel, formatActivityRelativeTime } from "#ui/texts/activity-labels.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { createHomeStyles } from "../styles.ts";
import type { SpaceActivity } from "../types.ts";
import { activityPreview } from "./activity-texts.ts";
import { ConversationRow } from "./conversation-row.tsx";
import { FALLBACK_COLOR } from "./inbox-avatar.tsx";

type ColoredBot = Pick<SpaceBot, "id" | "color" | "avatarSet">;

export interface ActivitySectionProps {
  activity: SpaceActivity;
  /** Of the selected space. */
  bots: readonly ColoredBot[];
}

export function ActivitySection({ activity, bots }: ActivitySectionProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createHomeStyles);
  // Spares a search through the bots for each run, and is built anew only when the array itself is
  // another one. A run whose bot isn't in the space finds undefined here, and its row copes with
  // that.
  const botsById = useMemo(() => new Map(bots.map((bot) => [bot.id, bot])), [bots]);
  const { active, recent } = activity;

  const rows = (runs: readonly RunActivityRow[]) =>
    runs.map((run) => (
      <ActivityRow key={run.runId} run={run} bot={botsById.get(run.botId)} onPress={openRun} />
    ));

  return (
    <View style={styles.activitySection}>
      {active.length > 0 ? (
        <>
          <Text accessibilityRole="header" aria-level={2} style={styles.sectionHeading}>
            {t("Now")}
          </Text>
          {rows(active)}
        </>
      ) : null}
      {recent.length > 0 ? (
        <>
          <Text
            accessibilityRole="header"
            aria-level={2}
            style={[styles.sectionHeading, active.length > 0 && styles.activityGap]}
          >
            {t("Recent")}
          </Text>
          {rows(recent)}
        </>
      ) : null}
    </View>
  );

  // The group comes first: a run in a group also names its bot, but its words stand in the group's
  // chat. Only a missing group name becomes "Group", while an empty one is passed on as it is.
  function openRun({ groupId, groupName, botId, botName }: RunActivityRow) {
    openChat(groupId ? { groupId, name: groupName ?? t("Group") } : { botId, name: botName });
  }
}

interface ActivityRowProps {
  run: RunActivityRow;
  /**
   * Undefined costs the row only its colour and avatar set, because name and identity come from
   * the run. An empty colour is replaced by the fallback too.
   */
  bot: ColoredBot | undefined;
  onPress: (run: RunActivityRow) => void;
}

export function ActivityRow({ run, bot, onPress }: ActivityRowProps) {
  const { t } = useI18n();
  const now = useNow(20_000);
  // Outside a group the second name drops out with its comma: "Ada, Team" in a group, "Ada" alone.
  const title = [run.botName, run.groupName].filter(Boolean).join(", ");
  const status = activityStatusLabel(run.status, t);
  // May be empty. The row then shows the bare status, without a colon after it.
  const preview = activityPreview(run, t);
  return (
    <ConversationRow
      title={title}
      preview={preview ? `${status}: ${preview}` : status}
      time={formatActivityRelativeTime(run.updatedAt, now, t)}
      unread={false}
      onPress={() => onPress(run)}
      accessibilityLabel={`${title}, ${status}`}
      // Several runs of one bot differ only in this.
      accessibilityHint={preview}
      previewId={useId()}
      avatar={
        <BotAvatar
          color={bot?.color || FALLBACK_COLOR}
          avatarSet={bot?.avatarSet}
          identity={run.botId}
          size={54}
          status={run.status}
          motion="lazy"
        />
      }
    />
  );
}
