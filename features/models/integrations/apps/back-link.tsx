import { useIsFocused } from "expo-router";
import { useI18n } from "#i18n/t.ts";
import { useBackAction } from "#platform/input/use-back-action.ts";
import { RowButton } from "../list-row.tsx";

/** Leads from a view that covers the catalogue back to it. The system's back action does the same. */
export function BackLink({ onPress }: { onPress: () => void }) {
  const { t } = useI18n();
  useBackAction(useIsFocused() ? onPress : undefined);
  return (
    <RowButton
      label={t("Back")}
      icon={{ android: "chevron-back" }}
      onPress={onPress}
      style={{ alignSelf: "flex-start" }}
    />
  );
}
