import { Pressable, StyleSheet } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { pressShape } from "#platform/look/page-look.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { NativeSymbol } from "./symbol.tsx";

export function SheetCloseButton({ onPress }: { onPress: () => void }) {
  const { t } = useI18n();
  const { accent, mutedForeground } = useMobileTokens();
  return (
    <Pressable
      role="button"
      aria-label={t("Close")}
      hitSlop={7}
      onPress={onPress}
      style={[styles.close, { backgroundColor: accent }, pressShape]}
    >
      <NativeSymbol ios="xmark" android="close" size={13} color={mutedForeground} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  close: {
    width: 30,
    height: 30,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 15,
  },
});
