/*
 * Lets the user pick an icon set, a colour and a shape for a bot's avatar, with a preview on top.
 * The sheet keeps no state: it splits the current value into colour, shape and photo at each
 * render, and a press hands the parent a change built from that value. The new look then comes
 * back through the props and moves the preview and the marked choices. Colour and shape share one
 * string, so a change to one has to carry the other along.
 */
import type { ReactNode } from "react";
import { Pressable, ScrollView, StyleSheet, View } from "react-native";
import { BOT_AVATAR_SHAPE_COUNT, type BotAvatarSet } from "#contract/avatar-value.ts";
import { BOT_COLORS } from "#contract/bot-colors.ts";
import type { Bot } from "#contract/bots/bot.ts";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { useI18n } from "#i18n/t.ts";
import { pressShape } from "#platform/look/page-look.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { MenuPicker } from "#ui/controls/menu.tsx";
import { pressedBySpace } from "#ui/controls/press.ts";
import { SheetOrPage } from "#ui/controls/sheet-or-page.tsx";
import { SettingsSection } from "#ui/settings/settings-group.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import {
  avatarColor,
  avatarShape,
  isAvatarPhoto,
  withAvatarColor,
  withAvatarShape,
} from "./avatar-values.ts";

export interface AvatarLook {
  /** The avatar value: a colour, a colour with a shape, or a photo. */
  color: string;
  avatarSet: BotAvatarSet;
}

interface AvatarSheetProps {
  /** As it is stored. */
  bot: Pick<Bot, "id" | "color">;
  look: AvatarLook;
  /**
   * Gets just the parts that change, so the receiver must merge them into the look: a swatch sends
   * a colour alone, a shape sends the set as well.
   */
  onChange: (change: Partial<AvatarLook>) => void;
  onClose: () => void;
}

const CHOICE_SIZE = 36;
/**
 * Indices count from 0, while the spoken labels below count from 1.
 */
const SHAPES = Array.from({ length: BOT_AVATAR_SHAPE_COUNT }, (_, index) => index);

/** Sends nothing itself: the look goes to the server with the screen's "Save". */
export function AvatarSheet({ bot, look, onChange, onClose }: AvatarSheetProps) {
  const { t } = useI18n();
  const { color: value, avatarSet } = look;
  // The bare colour without its shape. For a photo it is the first palette colour, so it must not
  // be sent unless the photo is meant to go.
  const color = avatarColor(value);
  const shape = avatarShape(value);
  const isPhoto = isAvatarPhoto(value);

  /** Takes a shape away, also when the set is chosen again. A photo is lost only to another set. */
  function chooseSet(chosen: BotAvatarSet) {
    // With "#3B82F6::shape_0" in the set "organic", choosing "organic" again sends the plain
    // "#3B82F6". With a photo the same press sends nothing, because the fallback colour would
    // overwrite it.
    if (chosen !== avatarSet || !isPhoto) onChange({ avatarSet: chosen, color });
  }

  // Removing a photo returns to the colour of the stored value, since the photo in the draft has
  // none to return to. If the stored value is a photo too, the first palette colour is taken. The
  // shapes are left out while a photo is shown.
  return (
    <SheetOrPage label={t("Edit avatar")} onClose={onClose}>
      <View style={styles.content}>
        <NativeActionButton
          label={t("Done")}
          prominence="secondary"
          fill={false}
          style={styles.done}
          onPress={onClose}
        />
        <View style={styles.preview}>
          <BotAvatar color={value} avatarSet={avatarSet} identity={bot.id} size={96} />
          {isPhoto ? (
            <NativeActionButton
              label={t("Remove photo")}
              prominence="secondary"
              fill={false}
              style={styles.centred}
              onPress={() => onChange({ color: avatarColor(bot.color) })}
            />
          ) : null}
        </View>
        <MenuPicker<BotAvatarSet>
          label={t("Icon set")}
          choices={[
            { key: "tovela", label: t("Velmorix") },
            { key: "organic", label: t("Original") },
          ]}
          value={avatarSet}
          onChange={chooseSet}
        />
        <Choices label={t("Color")}>
          {BOT_COLORS.map((swatch, index) => (
            <Choice
              key={swatch}
              label={t("Color {number}", { number: index + 1 })}
              isChosen={swatch === color}
              onPress={() => onChange({ color: withAvatarColor(value, swatch) })}
            >
              <View style={[styles.swatch, { backgroundColor: swatch }]} />
            </Choice>
          ))}
        </Choices>
        {isPhoto ? null : (
          <Choices label={t("Shape")}>
            <Choice
              label={t("Default")}
              isChosen={avatarSet === "organic" && shape === null}
              onPress={() => onChange({ avatarSet: "organic", color })}
            >
              <BotAvatar color={color} identity={bot.id} size={CHOICE_SIZE} />
            </Choice>
            {SHAPES.map((index) => {
              // Keeps the current colour: "#3B82F6::shape_0" with index 5 gives
              // "#3B82F6::shape_5". The same string draws the choice and is sent on a press, so
              // what is seen is what is set.
              const shaped = withAvatarShape(value, index);
              return (
                <Choice
                  key={index}
                  label={t("Shape {number}", { number: index + 1 })}
                  isChosen={shape === index}
                  onPress={() => onChange({ avatarSet: "organic", color: shaped })}
                >
                  <BotAvatar color={shaped} identity={bot.id} size={CHOICE_SIZE} />
                </Choice>
              );
            })}
          </Choices>
        )}
      </View>
    </SheetOrPage>
  );
}

function Choices({ label, children }: { label: string; children: ReactNode }) {
  return (
    <SettingsSection label={label}>
      <ScrollView horizontal showsHorizontalScrollIndicator={false}>
        <View role="radiogroup" aria-label={label} style={styles.choices}>
          {children}
        </View>
      </ScrollView>
    </SettingsSection>
  );
}

interface ChoiceProps {
  label: string;
  isChosen: boolean;
  onPress: () => void;
  children: ReactNode;
}

/**
 * One option of a radio group. It holds no selection of its own; the ring and the checked state
 * both follow isChosen.
 */
function Choice({ label, isChosen, onPress, children }: ChoiceProps) {
  const { foreground } = useMobileTokens();
  return (
    <Pressable
      role="radio"
      aria-label={label}
      aria-checked={isChosen}
      {...pressedBySpace(onPress)}
      onPress={onPress}
      style={[styles.choice, isChosen && { borderWidth: 2, borderColor: foreground }, pressShape]}
    >
      {children}
    </Pressable>
  );
}

/**
 * A choice is 48 wide around a face of 36, which leaves 6 on each side: 2 for the ring and 4 of
 * air. The fixed size keeps the neighbours in place when the ring appears.
 */
const styles = StyleSheet.create({
  content: { gap: 16, paddingHorizontal: 4, paddingBottom: 24 },
  done: { alignSelf: "flex-end", marginEnd: 16, marginTop: 4 },
  preview: { alignItems: "center", gap: 12 },
  centred: { alignSelf: "center" },
  choices: { flexDirection: "row", gap: 2, paddingHorizontal: 12, paddingVertical: 4 },
  choice: {
    width: 48,
    height: 48,
    borderRadius: 24,
    alignItems: "center",
    justifyContent: "center",
  },
  swatch: { width: CHOICE_SIZE, height: CHOICE_SIZE, borderRadius: CHOICE_SIZE / 2 },
});
