import { Stack } from "expo-router";
import { useI18n } from "#i18n/t.ts";
import { useHeaderHeightIfAny } from "#ui/controls/use-header-inset.ts";
import { PlainPage } from "#ui/frame/plain-page.tsx";
import { leaveScreen } from "#ui/frame/routes.ts";

export default function NotFoundRoute() {
  const { t } = useI18n();
  const title = t("Page not found");
  const hasHeader = useHeaderHeightIfAny() > 0; // a header shows the title already
  return (
    <>
      <Stack.Screen options={{ title }} />
      <PlainPage
        title={hasHeader ? undefined : title}
        status={t("This address leads nowhere.")}
        icon="compass-outline"
        action={t("Back")}
        prominence="secondary"
        onAction={leaveScreen}
      />
    </>
  );
}
