import { router } from "expo-router";
import { StyleSheet, View } from "react-native";
import { PRESET_SERVER_NAME } from "#i18n/field-examples.ts";
import { useI18n } from "#i18n/t.ts";
import { MenuView } from "#platform/controls/menu.tsx";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { type Colors, useResolvedAppearance, useThemedStyles } from "#ui/theme/appearance.ts";
import type { SourceKind } from "./custom-source.ts";

type CustomKind = "github" | SourceKind;

export function AddCustomMenu() {
  const { t } = useI18n();
  const styles = useThemedStyles(createStyles);
  const entries: { id: CustomKind; title: string }[] = [
    { id: "github", title: t("From GitHub") },
    { id: "mcp", title: t("MCP server") },
    { id: "api", title: "OpenAPI" },
    { id: "graphql", title: "GraphQL" },
    { id: "zododoze", title: "Zododoze" },
    { id: "preset", title: PRESET_SERVER_NAME },
  ];
  return (
    <MenuView
      title={t("Add custom")}
      colorScheme={useResolvedAppearance()}
      actions={entries}
      onPressAction={({ nativeEvent: { event: kind } }) =>
        router.navigate({ pathname: "/add-integration", params: { kind } })
      }
    >
      <View accessible role="button" aria-label={t("Add custom")} tabIndex={0} style={styles.add}>
        <NativeSymbol ios="plus" android="add" size={24} />
      </View>
    </MenuView>
  );
}

const createStyles = (native: Colors) =>
  StyleSheet.create({
    add: {
      width: 44,
      height: 44,
      alignItems: "center",
      justifyContent: "center",
      borderRadius: 22,
      backgroundColor: native.fillPressed,
    },
  });
