/*
 * Lets a person choose group members by switches, in a short list of members or an expanded list
 * that can be filtered. The selection belongs to the parent: a switch only reports the new ids
 * through `onChange`, and the rows follow when `selected` comes back changed. Expansion, filter
 * text and the ids switched so far are local and end with the component.
 */
import { useState } from "react";
import { Pressable, StyleSheet, Text, View } from "react-native";
import { GROUP_MEMBER_MAX } from "#contract/bots/groups.ts";
import { useI18n } from "#i18n/t.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { NativeSwitch } from "#ui/controls/switch.tsx";
import { SearchField } from "#ui/forms/search-field.tsx";
import { type Colors, useThemedStyles } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { CandidateAvatar } from "./candidate-avatar.tsx";
import { botsMatching, type CandidateBot, groupSizeHint } from "./candidate-bots.ts";

/**
 * `selected` is in a meaningful order, which `onChange` hands on. `initiallyExpanded` is read at
 * the first render only; changing it later has no effect. Without `onOpenBot` the names cannot be
 * pressed.
 */
export interface BotMemberPickerProps {
  bots: readonly CandidateBot[];
  selected: readonly string[];
  onChange: (selected: string[]) => void;
  onOpenBot?: (bot: CandidateBot) => void;
  disabled?: boolean;
  initiallyExpanded?: boolean;
}

/** The members of a group with a switch each, and on request all the other bots. */
export function BotMemberPicker(props: BotMemberPickerProps) {
  const { bots, selected, onChange, onOpenBot, disabled = false } = props;
  const { t } = useI18n();
  const styles = useThemedStyles(createStyles);
  const [isExpanded, setExpanded] = useState(props.initiallyExpanded ?? false);
  const [filter, setFilter] = useState("");
  // A member that is switched off stays listed, so that it can be switched on again.
  const [switchedIds, setSwitchedIds] = useState<string[]>([]);
  // At the maximum, further bots cannot be switched on, but members can still be switched off to
  // make room.
  const isFull = selected.length >= GROUP_MEMBER_MAX;
  // The filter counts only in the expanded list, though its text is kept while collapsed. With a
  // and b selected, switching b off leaves `selected` as [a] and `switchedIds` as [b], so the
  // short list still shows both.
  const listed = isExpanded
    ? botsMatching(bots, filter)
    : bots.filter(({ id }) => selected.includes(id) || switchedIds.includes(id));

  // The id is first removed and then appended, so it cannot occur twice, and a member switched off
  // and on again moves to the end: [a, b] becomes [b], then [b, a]. An id may repeat in
  // `switchedIds`, which does no harm as it is only searched.
  function toggle(id: string, isOn: boolean) {
    if (isOn && isFull) return;
    const others = selected.filter((other) => other !== id);
    setSwitchedIds([...switchedIds, id]);
    onChange(isOn ? [...others, id] : others);
  }

  // A function that returns elements, not a component: a component type defined during render
  // would be new each time, and React would remount every row.
  const row = (bot: CandidateBot) => {
    const isMember = selected.includes(bot.id);
    const face = (
      <>
        <CandidateAvatar bot={bot} size={34} />
        <Text numberOfLines={1} style={styles.name}>
          {bot.name}
        </Text>
      </>
    );
    // The switch lies beside the pressable face and not inside it, so that switching a bot does
    // not open it as well.
    return (
      <View key={bot.id} style={styles.row}>
        {onOpenBot ? (
          <Pressable
            role="button"
            aria-label={bot.name}
            disabled={disabled}
            onPress={() => onOpenBot(bot)}
            {...textPressLook}
            style={styles.face}
          >
            {face}
          </Pressable>
        ) : (
          <View style={styles.face}>{face}</View>
        )}
        <NativeSwitch
          accessibilityLabel={bot.name}
          value={isMember}
          disabled={disabled || (isFull && !isMember)}
          onValueChange={(isOn) => toggle(bot.id, isOn)}
        />
      </View>
    );
  };

  // The heading counts the selected ids and not the rows, so the number drops at once when a
  // member is switched off while its row stays.
  return (
    <View style={styles.picker}>
      <View style={styles.header}>
        <Text role="heading" aria-level={2} style={styles.note}>
          {t("Members ({count})", { count: selected.length })}
        </Text>
        <NativeActionButton
          label={isExpanded ? t("Show selected") : t("Show all")}
          prominence="quiet"
          onPress={() => setExpanded(!isExpanded)}
        />
      </View>
      {isExpanded ? (
        <>
          <SearchField label={t("Filter bots")} query={filter} onChange={setFilter} />
          <Text style={styles.note}>{groupSizeHint(t)}</Text>
        </>
      ) : null}
      <View>{listed.map(row)}</View>
      {listed.length === 0 ? (
        <Text style={styles.note}>{isExpanded ? t("No matching bots") : t("No members yet")}</Text>
      ) : null}
    </View>
  );
}

/**
 * `face` takes the width that the switch leaves, and `name` may shrink in it, so that a long name
 * is cut to one line.
 */
const createStyles = (native: Colors) =>
  StyleSheet.create({
    picker: { gap: 8 },
    header: {
      flexDirection: "row",
      alignItems: "center",
      justifyContent: "space-between",
      gap: 12,
    },
    note: { ...typeScale.caption, flexShrink: 1, color: native.secondaryLabel },
    row: { flexDirection: "row", alignItems: "center", gap: 12 },
    face: { flex: 1, minHeight: 52, flexDirection: "row", alignItems: "center", gap: 12 },
    name: { ...typeScale.body, flexShrink: 1, color: native.label },
  });
