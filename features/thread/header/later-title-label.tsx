import { Text } from "react-native";
import { HEADER_TITLE_MAX_FONT_SCALE } from "#ui/controls/header-metrics.ts";
import { later } from "#ui/frame/later.tsx";
import type { ChatTitleLabelProps } from "./title-label.tsx";

const StillLabel = ({ label, style }: ChatTitleLabelProps) => (
  <Text numberOfLines={1} maxFontSizeMultiplier={HEADER_TITLE_MAX_FONT_SCALE} style={style}>
    {label}
  </Text>
);

/** Every screen's header knows it, but only chats need the library that lets names fade in. */
export const ChatTitleLabel = later(
  async () => (await import("./title-label.tsx")).ChatTitleLabel,
  StillLabel,
);
