import { useI18n } from "#i18n/t.ts";
import { RowButton } from "../list-row.tsx";

/** Leads from a view that stands in for the catalogue back to the catalogue. */
export function BackLink({ onPress }: { onPress: () => void }) {
  const { t } = useI18n();
  return (
    <RowButton
      label={t("Back")}
      icon={{ android: "chevron-back" }}
      onPress={onPress}
      style={{ alignSelf: "flex-start" }}
    />
  );
}
