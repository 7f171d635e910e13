/*
 * Renders the heading of a space in the inbox: its name as a button that selects the space, and a
 * menu of actions next to it. The heading keeps what the selection needs and passes its other
 * props on to the menu. While spaceBusy is set, neither selecting nor deleting can be started, but
 * the settings stay within reach.
 */
import { router } from "expo-router";
import { Pressable, Text, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { MenuView } from "#platform/controls/menu.tsx";
import { headingAround, headingButton } from "#platform/input/heading-button.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { ariaState } from "#ui/controls/aria-state.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens, useThemedStyles } from "#ui/theme/appearance.ts";
import { canDeleteInboxSpace } from "../inbox/inbox-spaces.ts";
import { createHomeStyles } from "../styles.ts";
import type { InboxRenderInput, InboxSpace } from "../types.ts";

export interface SpaceHeadingProps extends Pick<
  InboxRenderInput,
  "appearance" | "chooseInboxSpace" | "confirmDeleteSpace" | "spaceBusy"
> {
  space: InboxSpace;
  isSelected: boolean;
  /**
   * Blocks the delete action alone; the space can still be selected and its settings opened.
   */
  isRecovering: boolean;
}

export function SpaceHeading({ space, isSelected, spaceBusy, ...rest }: SpaceHeadingProps) {
  const styles = useThemedStyles(createHomeStyles);
  // One object feeds both the native state and the ARIA attributes, so the two can't drift apart.
  // The Pressable needs its own disabled prop besides, since the state merely announces it.
  const state = { selected: isSelected, disabled: spaceBusy };
  return (
    <View style={styles.spaceHeading}>
      <View {...headingAround(2, space.name)} style={styles.headingPlace}>
        <Pressable
          {...headingButton}
          accessibilityLabel={space.name}
          accessibilityState={state}
          {...ariaState("button", state)}
          disabled={spaceBusy}
          {...textPressLook}
          onPress={() => rest.chooseInboxSpace(space.id)}
          style={({ pressed }) => [styles.spaceSelect, pressed && styles.rowPressed]}
        >
          <Text numberOfLines={1} style={styles.spaceTitle}>
            {space.name}
          </Text>
        </Pressable>
      </View>
      <SpaceMenu space={space} spaceBusy={spaceBusy} {...rest} />
    </View>
  );
}

type SpaceMenuProps = Omit<SpaceHeadingProps, "isSelected" | "chooseInboxSpace">;

/**
 * Deleting has two separate conditions: a space that canDeleteInboxSpace refuses doesn't show the
 * action at all, while a busy or recovering space shows it greyed out.
 */
function SpaceMenu({
  space,
  appearance,
  spaceBusy,
  isRecovering,
  confirmDeleteSpace,
}: SpaceMenuProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createHomeStyles);
  const { mutedForeground } = useMobileTokens();
  const { id, name } = space;

  function choose(action: string) {
    // Every id other than "delete" leads to the settings, so a further menu action needs a branch
    // of its own here.
    if (action === "delete") confirmDeleteSpace(space);
    else router.navigate({ pathname: "/space", params: { spaceId: id, name } });
  }

  return (
    <MenuView
      colorScheme={appearance}
      onPressAction={({ nativeEvent }) => choose(nativeEvent.event)}
      actions={[
        { id: "settings", title: t("Settings"), image: "gearshape" },
        {
          id: "delete",
          title: t("Delete space"),
          image: "trash",
          attributes: {
            destructive: true,
            disabled: spaceBusy || isRecovering,
            hidden: !canDeleteInboxSpace(space),
          },
        },
      ]}
    >
      {/* The menu takes the press. A button in its place would keep it for itself. */}
      <View
        accessible
        accessibilityRole="button"
        accessibilityLabel={t("Space actions for {name}", { name })}
        tabIndex={0}
        style={styles.spaceActions}
      >
        <NativeSymbol
          ios="ellipsis"
          android="ellipsis-horizontal"
          size={20}
          color={mutedForeground}
        />
      </View>
    </MenuView>
  );
}
