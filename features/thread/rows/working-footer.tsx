import { useDeferredValue } from "react";
import { StyleSheet, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { ConnectorIcon } from "#ui/icons/connector-icon.tsx";
import { ActivityMark, ROW_HEIGHT, type WorkingBot } from "./activity-mark.tsx";

export type { WorkingBot } from "./activity-mark.tsx";

export interface ThreadWorkingFooterProps {
  bots: readonly WorkingBot[];
  /** What is going on. */
  label: string;
  /** The id of the bot that the label is about, if it is about one. */
  labelBotId?: string | undefined;
  /** The app that the label names. */
  app?: { name: string; logo?: string | null | undefined } | undefined;
  /** The list follows its newest end. */
  atBottom: boolean;
}

/** The last row of a thread while bots work on a reply. */
export function ThreadWorkingFooter(props: ThreadWorkingFooterProps) {
  const { bots, label, labelBotId, app, atBottom } = props;
  const { t } = useI18n();
  // It may come a moment later than the message that it is about: both in one frame would be felt.
  const isTold = useDeferredValue(bots.length > 0);
  if (bots.length === 0 || !isTold) return null;
  const working =
    bots.length === 1
      ? t("{name} is working", { name: bots[0]?.name || t("Agent") })
      : t("{count} agents working", { count: bots.length });
  const told = bots.filter(({ id }) => id === labelBotId);
  return (
    <View accessible role="group" accessibilityLabel={working} style={styles.footer}>
      <ActivityMark
        bots={told.length > 0 ? told : bots}
        atBottom={atBottom}
        label={label}
        icon={app ? <ConnectorIcon name={app.name} logo={app.logo} size={16} /> : undefined}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  footer: { minHeight: ROW_HEIGHT, marginTop: 12, justifyContent: "center" },
});
