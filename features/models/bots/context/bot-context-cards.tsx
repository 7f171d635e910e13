/*
 * Shows a bot's open work and its memory as two cards, with adding and completing for the first
 * and reading for the second. The data and actions come as one context, either from the caller or
 * from a hook that runs here when only a bot id is given. Both ways end in the same view, which
 * keeps no copy of the lists, so a row comes or goes when the context changes.
 */
import { type ReactNode, useState } from "react";
import { Pressable, StyleSheet } from "react-native";
import { SCRATCHPAD_TITLE_MAX_LENGTH } from "#contract/text-limits.ts";
import type { ScratchpadItem } from "#contract/work/scratchpad.ts";
import { useI18n } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { pressShape } from "#platform/look/page-look.ts";
import { pressedBySpace } from "#ui/controls/press.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsError } from "#ui/settings/settings-status.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { ProfileEditDialog } from "../profile-edit-dialog.tsx";
import { SettingsSectionHeading } from "../settings-section-heading.tsx";
import { type BotContext, useBotContext } from "./use-bot-context.ts";

/**
 * With 5 rows a card shows them all; with 6 it shows 5 and "Show more".
 */
const FIRST_ROWS = 5;

/** A screen that waits for what they show loads it itself, and hands it over. */
export function BotContextCards(props: { botId: string } | { context: BotContext }) {
  if ("context" in props) return <ContextCards context={props.context} />;
  // The key remounts the cards for another bot, so an opened "Show more" does not carry over.
  return <LoadingCards key={props.botId} botId={props.botId} />;
}

/**
 * A component of its own because the hook may not be called conditionally, and a caller that hands
 * over a context must not start a second load.
 */
const LoadingCards = ({ botId }: { botId: string }) => (
  <ContextCards context={useBotContext(botId)} />
);

/**
 * A title whose saving failed becomes the value of the add dialog, so the next opening starts with
 * it; "Cancel" there drops it. A press on a memory row shows its whole content in an alert.
 */
function ContextCards({ context }: { context: BotContext }) {
  const { t } = useI18n();
  const { items, documents } = context;
  return (
    <>
      <Card
        label={t("Open work")}
        button={
          <ProfileEditDialog
            icon="plus"
            value={context.refusedTitle}
            isBusy={context.isAdding}
            label={t("Add open work")}
            editLabel={t("Add open work")}
            maxLength={SCRATCHPAD_TITLE_MAX_LENGTH}
            onCommit={(title) => void context.add(title)}
            onCancel={context.forgetRefused}
          />
        }
        rows={items.map((item) => (
          <OpenWorkRow
            key={item.id}
            item={item}
            disabled={context.isCompleting}
            onComplete={() => void context.complete(item.id)}
          />
        ))}
      />
      <Card
        label={t("Memory")}
        rows={documents.map(({ id, path, content }) => (
          <SettingsRow
            key={id}
            title={path}
            titleLines={1}
            chevron
            onPress={() => showAlert(path, content)}
          />
        ))}
      />
      <SettingsError text={context.error} />
    </>
  );
}

interface CardProps {
  label: string;
  button?: ReactNode;
  rows: ReactNode[];
}

function Card({ label, button, rows }: CardProps) {
  const { t } = useI18n();
  const [showsAll, setShowsAll] = useState(false);
  // Stays below the state hook, since hooks must run in the same order even when the list empties.
  if (rows.length === 0) return null;
  const shown = showsAll ? rows : rows.slice(0, FIRST_ROWS);
  return (
    <SettingsSection>
      <SettingsSectionHeading button={button}>{label}</SettingsSectionHeading>
      <SettingsGroup accessibilityLabel={label}>
        {shown}
        {shown.length < rows.length ? (
          <SettingsRow title={t("Show more")} chevron="down" onPress={() => setShowsAll(true)} />
        ) : null}
      </SettingsGroup>
    </SettingsSection>
  );
}

interface OpenWorkRowProps {
  item: ScratchpadItem;
  disabled: boolean;
  onComplete: () => void;
}

/**
 * The box is never checked, because a completed item leaves the list. While one completion runs,
 * the boxes of the other rows are disabled too.
 */
function OpenWorkRow({ item, disabled, onComplete }: OpenWorkRowProps) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  return (
    <SettingsRow
      title={item.title}
      detail={item.notes}
      leading={
        <Pressable
          role="checkbox"
          aria-checked={false}
          aria-label={t("Complete {title}", { title: item.title })}
          disabled={disabled}
          {...pressedBySpace(onComplete)}
          onPress={onComplete}
          style={[styles.tick, disabled && styles.disabled, pressShape]}
        >
          <NativeSymbol ios="circle" android="ellipse-outline" size={24} color={mutedForeground} />
        </Pressable>
      }
    />
  );
}

/**
 * The tick takes 44 for the finger, and the margin of -10 on each side brings its room in the row
 * back to 24, the size of the symbol.
 */
const styles = StyleSheet.create({
  tick: {
    width: 44,
    height: 44,
    margin: -10,
    borderRadius: 22,
    alignItems: "center",
    justifyContent: "center",
  },
  disabled: { opacity: 0.45 },
});
