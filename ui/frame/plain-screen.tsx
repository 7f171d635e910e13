/*
 * Draws a placeholder page with an icon, a status line and a Back button, and sets the header's
 * title to match.
 */
import { Stack, useLocalSearchParams } from "expo-router";
import { useI18n } from "#i18n/t.ts";
import { useHeaderHeightIfAny } from "../controls/use-header-inset.ts";
import type { GlyphName } from "../controls/symbol.tsx";
import { PlainPage } from "./plain-page.tsx";
import { leaveScreen } from "./routes.ts";

interface PlainScreenProps {
  /**
   * Goes through `t`, as `status` does, so callers pass the untranslated text.
   */
  title: string;
  status?: string;
  icon?: GlyphName;
}

/** Stands where a screen has nothing to show yet, and leads back. */
export function PlainScreen({
  title,
  status = "Coming soon",
  icon = "time-outline",
}: PlainScreenProps) {
  const { t } = useI18n();
  // May be missing, empty or a list. Only non-empty text replaces the header's title; the title on
  // the page itself stays `title`.
  const { name } = useLocalSearchParams();
  const isTitled = useHeaderHeightIfAny() > 0; // the header says it already
  return (
    <>
      <Stack.Screen options={{ title: typeof name === "string" && name ? name : t(title) }} />
      <PlainPage
        title={isTitled ? undefined : t(title)}
        status={t(status)}
        icon={icon}
        action={t("Back")}
        prominence="secondary"
        onAction={leaveScreen}
      />
    </>
  );
}
