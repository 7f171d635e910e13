import { Stack } from "expo-router";
import { useI18n } from "#i18n/t.ts";
import { leaveScreen } from "./leave-screen.ts";
import { PlainPage } from "./plain-page.tsx";

/**
 * For an address that has no screen, or that lacks what its screen is to show. A screen that gives
 * its own `reason` also keeps its own title.
 */
export function NotFoundScreen({ reason }: { reason?: string }) {
  const { t } = useI18n();
  return (
    <>
      {reason ? null : <Stack.Screen options={{ title: t("Page not found"), headerShown: true }} />}
      <PlainPage
        status={reason ?? t("This address leads nowhere.")}
        icon="compass-outline"
        action={t("Back")}
        prominence="secondary"
        onAction={leaveScreen}
      />
    </>
  );
}
