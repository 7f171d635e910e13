/*
 * Wraps the content of the error sheet in common spacing and passes all other props on to
 * SheetOrPage unchanged.
 */
import { StyleSheet, View } from "react-native";
import { SheetOrPage, type SheetOrPageProps } from "#ui/controls/sheet-or-page.tsx";

export function RunErrorSheetContainer({ children, ...sheet }: SheetOrPageProps) {
  return (
    <SheetOrPage {...sheet}>
      <View style={styles.content}>{children}</View>
    </SheetOrPage>
  );
}

const styles = StyleSheet.create({
  content: { gap: 16, paddingHorizontal: 20, paddingTop: 11, paddingBottom: 16 },
});
