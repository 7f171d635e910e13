/*
 * Shows the organize sheet of a chat: pinning, notifications, quick actions, the section that it
 * belongs to, and the sections themselves. Changes to the chat or its sections go through `save`,
 * which runs the caller's promise and closes the sheet once it resolves. One action state serves
 * the whole sheet, so a running change disables the rows, and its error appears at the bottom.
 * Quick actions bypass this and close the sheet first.
 */
import { useRef, useState } from "react";
import { ScrollView, type ScrollViewInstance, StyleSheet, Text, View } from "react-native";
import type { BotSection } from "#contract/bots/groups.ts";
import { useI18n } from "#i18n/t.ts";
import { FormError } from "#ui/controls/form-error.tsx";
import type { GlyphName } from "#ui/controls/symbol.tsx";
import { useAction } from "#ui/hooks/use-action.ts";
import { type Colors, useThemedStyles } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import type { ChatPatch } from "./chat-changes.ts";
import { confirmDeleteSection } from "./confirm-delete-section.ts";
import { OrganizeFrame, type OrganizeFrameProps } from "./organize-frame.tsx";
import { ORGANIZE_ROW_HEIGHT, OrganizeRow } from "./organize-row.tsx";
import { SectionNameForm } from "./section-name-form.tsx";

/** Half a row says that there are more. */
const SHOWN_PLACES = 4.5;

/** Shows its effect at once, so the sheet closes without waiting for the server. */
export interface QuickAction {
  /**
   * Also serves as the row's key, so no two quick actions of a sheet may share a label.
   */
  label: string;
  icon: GlyphName;
  onPress: () => void;
}

/**
 * The promises decide when the sheet closes, so they must settle only when the server's outcome is
 * known, and reject on failure. Without `notifyOnFinish` the row for notifications is left out.
 */
export interface BotOrganizeModalProps extends Pick<OrganizeFrameProps, "anchor" | "onClose"> {
  /** A bot or a group. */
  bot: { name: string; pinned: boolean; sectionId: string | null; notifyOnFinish?: boolean };
  sections: readonly Pick<BotSection, "id" | "name">[];
  onUpdate: (patch: ChatPatch) => Promise<void>;
  onCreateSection: (name: string) => Promise<void>;
  onRenameSection: (sectionId: string, name: string) => Promise<void>;
  onDeleteSection: (sectionId: string) => Promise<void>;
  quickActions?: readonly QuickAction[];
}

/** The menu of one chat. It closes when a choice has succeeded, and shows why one has not. */
export function BotOrganizeModal(props: BotOrganizeModalProps) {
  const { bot, sections, quickActions = [], anchor, onClose, onUpdate } = props;
  const { t } = useI18n();
  const styles = useThemedStyles(createStyles);
  const { isBusy, error, setError, run } = useAction();
  // Creating and renaming share one form, which takes the place of the row for a new section and
  // hides the rows for renaming and deleting. Nothing sets this back to idle, since a saved name
  // closes the sheet.
  const [mode, setMode] = useState<"idle" | "create" | "rename">("idle");
  // Undefined for an unassigned chat, which therefore offers no section to rename or delete.
  const current = sections.find(({ id }) => id === bot.sectionId);
  const renamed = mode === "rename" ? current : undefined;

  // `onClose` is chained inside the action, so a rejected operation skips it and the sheet stays
  // open to show the error.
  const save = (operation: () => Promise<void>, fallback = t("Could not update chat")) =>
    void run(() => operation().then(onClose), { fallback });
  const update = (patch: ChatPatch) => save(() => onUpdate(patch));

  // An error of an earlier attempt would otherwise stand below the newly opened form.
  function edit(next: "create" | "rename") {
    setMode(next);
    setError(undefined);
  }

  return (
    <OrganizeFrame label={bot.name} anchor={anchor} onClose={onClose}>
      <Text role="heading" numberOfLines={1} style={styles.title}>
        {bot.name}
      </Text>
      <OrganizeRow
        label={bot.pinned ? t("Unpin") : t("Pin")}
        icon={bot.pinned ? "pin" : "pin-outline"}
        disabled={isBusy}
        onPress={() => update({ pinned: !bot.pinned })}
      />
      {bot.notifyOnFinish === undefined ? null : (
        <OrganizeRow
          label={bot.notifyOnFinish ? t("Silence notifications") : t("Resume notifications")}
          icon={bot.notifyOnFinish ? "notifications-off-outline" : "notifications-outline"}
          disabled={isBusy}
          onPress={() => update({ notifyOnFinish: !bot.notifyOnFinish })}
        />
      )}
      {quickActions.map(({ onPress, ...look }) => (
        <OrganizeRow
          key={look.label}
          {...look}
          disabled={isBusy}
          onPress={() => {
            // Closing comes first, so whatever the action opens doesn't meet this sheet still
            // open.
            onClose();
            onPress();
          }}
        />
      ))}
      <Text style={styles.caption}>{t("Move to")}</Text>
      <Places
        sections={sections}
        currentId={bot.sectionId}
        disabled={isBusy}
        onChoose={(sectionId) => update({ sectionId })}
      />
      <View style={styles.rule} />
      {mode === "idle" ? (
        <OrganizeRow
          label={t("New section")}
          icon="add"
          disabled={isBusy}
          onPress={() => edit("create")}
        />
      ) : (
        <SectionNameForm
          oldName={renamed?.name}
          isBusy={isBusy}
          onSubmit={(name) =>
            save(() =>
              renamed ? props.onRenameSection(renamed.id, name) : props.onCreateSection(name),
            )
          }
        />
      )}
      {mode === "idle" && current ? (
        <>
          <OrganizeRow
            label={t("Rename section")}
            icon="create-outline"
            disabled={isBusy}
            onPress={() => edit("rename")}
          />
          <OrganizeRow
            label={t("Delete section")}
            icon="trash-outline"
            destructive
            disabled={isBusy}
            onPress={() =>
              confirmDeleteSection(current, t, () =>
                save(() => props.onDeleteSection(current.id), t("Could not delete section")),
              )
            }
          />
        </>
      ) : null}
      {error ? (
        <View style={styles.error}>
          <FormError text={error} />
        </View>
      ) : null}
    </OrganizeFrame>
  );
}

interface PlacesProps extends Pick<BotOrganizeModalProps, "sections"> {
  /**
   * Null stands for the unassigned place, both here and in `onChoose`.
   */
  currentId: string | null;
  disabled: boolean;
  onChoose: (sectionId: string | null) => void;
}

/** A list that scrolls, with the chat's own place in sight. */
function Places({ sections, currentId, disabled, onChoose }: PlacesProps) {
  const { t } = useI18n();
  const list = useRef<ScrollViewInstance>(null);
  // Unassigned is a place like the others and comes last. Its null id matches a chat without a
  // section, so that one is found and marked in the same way.
  const places = [...sections, { id: null, name: t("Unassigned") }];
  // The list scrolls so that two rows stay above this one. With ten places and index 6, the offset
  // is (6 - 2) / 10 of the content height, which is four rows, and the chat's place is the third
  // of the 4.5 rows in view. That height is known only after layout, hence the scrolling when the
  // content size changes.
  const index = places.findIndex(({ id }) => id === currentId);
  return (
    <ScrollView
      ref={list}
      nestedScrollEnabled
      keyboardShouldPersistTaps="handled"
      onContentSizeChange={(_, height) =>
        list.current?.scrollTo({ y: ((index - 2) * height) / places.length, animated: false })
      }
      style={{ maxHeight: SHOWN_PLACES * ORGANIZE_ROW_HEIGHT, flexGrow: 0 }}
    >
      {places.map(({ id, name }) => (
        <OrganizeRow
          key={id}
          label={name}
          icon="folder-outline"
          selected={id === currentId}
          disabled={disabled}
          onPress={() => onChoose(id)}
        />
      ))}
    </ScrollView>
  );
}

/**
 * Heading, caption, divider and error are all inset by 12, so they share one edge. The heading is
 * only as wide as its name, and `maxWidth` keeps a long one inside the sheet, where it is cut to
 * one line.
 */
const createStyles = (native: Colors) =>
  StyleSheet.create({
    /** In line with the rows, whichever way the name is written. */
    title: {
      ...typeScale.headline,
      alignSelf: "flex-start",
      maxWidth: "100%",
      color: native.label,
      padding: 12,
      paddingTop: 8,
    },
    caption: { ...typeScale.caption, color: native.secondaryLabel, padding: 12, paddingBottom: 4 },
    rule: {
      height: StyleSheet.hairlineWidth,
      marginHorizontal: 12,
      marginVertical: 6,
      backgroundColor: native.separator,
    },
    error: { paddingHorizontal: 12, paddingTop: 12 },
  });
