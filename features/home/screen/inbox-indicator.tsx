import { ActivityIndicator, View } from "react-native";
import { useMobileTokens, useThemedStyles } from "#ui/theme/appearance.ts";
import { createHomeStyles } from "../views/styles.ts";

export function InboxIndicator() {
  const styles = useThemedStyles(createHomeStyles);
  const { mutedForeground } = useMobileTokens();
  return (
    <View style={[styles.screen, styles.centered]}>
      <ActivityIndicator color={mutedForeground} />
    </View>
  );
}
