import { useState } from "react";
import type { StyleProp, TextStyle } from "react-native";
import Animated, { FadeIn, FadeOut } from "react-native-reanimated";
import { HEADER_TITLE_MAX_FONT_SCALE } from "#ui/controls/header-metrics.ts";

export const CHAT_TITLE_FADE_MS = 180;

export interface ChatTitleLabelProps {
  label: string;
  /** The name isn't known yet, and something general stands in its place. */
  placeholder: boolean;
  style?: StyleProp<TextStyle>;
}

/** A name that arrives late fades in; one that is known from the start just stands there. */
export function ChatTitleLabel({ label, placeholder, style }: ChatTitleLabelProps) {
  const [beganWithout] = useState(placeholder);
  return (
    <Animated.Text
      key={placeholder ? "placeholder" : "name"}
      entering={!placeholder && beganWithout ? FadeIn.duration(CHAT_TITLE_FADE_MS) : undefined}
      exiting={placeholder ? FadeOut.duration(CHAT_TITLE_FADE_MS) : undefined}
      numberOfLines={1}
      maxFontSizeMultiplier={HEADER_TITLE_MAX_FONT_SCALE}
      style={style}
    >
      {label}
    </Animated.Text>
  );
}
