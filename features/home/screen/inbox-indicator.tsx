import { View } from "react-native";
import { LateIndicator } from "#ui/controls/late-indicator.tsx";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { createHomeStyles } from "../styles.ts";

/** In place of the chats, while they are on their way. */
export function InboxIndicator() {
  const styles = useThemedStyles(createHomeStyles);
  return (
    <View style={[styles.screen, styles.centered]}>
      <LateIndicator />
    </View>
  );
}
