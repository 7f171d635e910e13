/*
 * Renders one section heading of the inbox: a toggle that folds the section, and beside it a
 * button for sections that can be deleted. The item supplies what is shown, and both presses go
 * straight to callbacks, so the collapsed flag changes here only when a new item comes in. What
 * the toggle shows visually is repeated for screen readers, once in native props and once in ARIA
 * attributes.
 */
import { useId } from "react";
import { Pressable, Text, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { headingAround, headingButton } from "#platform/input/heading-button.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { ariaState } from "#ui/controls/aria-state.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens, useThemedStyles } from "#ui/theme/appearance.ts";
import { createHomeStyles } from "../styles.ts";
import type { InboxRenderInput, SectionHeadingItem } from "../types.ts";
import { SectionChevron } from "./section-chevron.tsx";

export interface SectionHeadingProps extends Pick<
  InboxRenderInput,
  "toggleCollapsed" | "deleteSection"
> {
  item: SectionHeadingItem;
}

export function SectionHeading({ item, toggleCollapsed, deleteSection }: SectionHeadingProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createHomeStyles);
  const { mutedForeground } = useMobileTokens();
  // Two identifiers with separate uses: the key goes to toggleCollapsed, the sectionId to
  // deleteSection. Without a sectionId the second button is left out, and the heading can still be
  // folded.
  const { key, title, collapsed, count, sectionId } = item;
  const state = { expanded: !collapsed };
  // These ids tie the buttons to the texts that describe them. The count is rendered only while
  // collapsed, so the toggle refers to countId only then; otherwise it would point at an element
  // that isn't there.
  const [titleId, countId] = [useId(), useId()];
  return (
    <View style={styles.sectionHeadingRow}>
      <View {...headingAround(3, title)} style={styles.headingPlace}>
        <Pressable
          {...headingButton}
          accessibilityLabel={t(collapsed ? "Expand {name}" : "Collapse {name}", { name: title })}
          accessibilityState={state}
          {...ariaState("button", state)}
          accessibilityValue={collapsed ? { text: String(count) } : undefined}
          // What a browser reads instead.
          {...{ "aria-describedby": collapsed ? countId : undefined }}
          {...textPressLook}
          onPress={() => toggleCollapsed(key)}
          style={({ pressed }) => [styles.sectionToggle, pressed && styles.rowPressed]}
        >
          <Text id={titleId} numberOfLines={1} style={styles.sectionTitle}>
            {title}
          </Text>
          {collapsed ? (
            <Text id={countId} style={styles.sectionCount}>
              {count}
            </Text>
          ) : null}
          <SectionChevron collapsed={collapsed} />
        </Pressable>
      </View>
      {sectionId ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t("Delete section")}
          accessibilityHint={title}
          // What a browser reads instead.
          {...{ "aria-describedby": titleId }}
          onPress={() => deleteSection({ id: sectionId, name: title })}
          style={({ pressed }) => [
            styles.spaceActions,
            styles.sectionActions,
            pressed && styles.rowPressed,
          ]}
        >
          <NativeSymbol
            ios="ellipsis"
            android="ellipsis-horizontal"
            size={20}
            color={mutedForeground}
          />
        </Pressable>
      ) : null}
    </View>
  );
}
