import { Stack } from "expo-router";
import { useI18n } from "#i18n/t.ts";
import { useHeaderHeightIfAny } from "../controls/use-header-inset.ts";
import { leaveScreen } from "./leave-screen.ts";
import { PlainPage } from "./plain-page.tsx";

/**
 * For an address that has no screen, or that lacks what its screen is to show. A screen that gives
 * its own `reason` also keeps its own title.
 */
export function NotFoundScreen({ reason }: { reason?: string }) {
  const { t } = useI18n();
  const title = t("Page not found");
  const hasHeader = useHeaderHeightIfAny() > 0;
  return (
    <>
      {reason ? null : <Stack.Screen options={{ title }} />}
      <PlainPage
        title={hasHeader ? undefined : title}
        status={reason ?? t("This address leads nowhere.")}
        icon="compass-outline"
        action={t("Back")}
        prominence="secondary"
        onAction={leaveScreen}
      />
    </>
  );
}
