import { router } from "expo-router";
import { useI18n } from "#i18n/t.ts";
import { useHeaderHeightIfAny } from "../controls/header-inset.ts";
import type { GlyphName } from "../controls/symbol.tsx";
import { PlainPage } from "./plain-page.tsx";

interface PlainScreenProps {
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
  const isTitled = useHeaderHeightIfAny() > 0; // the header says it already
  return (
    <PlainPage
      title={t(isTitled ? status : title)}
      status={isTitled ? undefined : t(status)}
      icon={icon}
      action={t("Back")}
      onAction={goBack}
    />
  );
}

function goBack() {
  if (router.canGoBack()) router.back();
  else router.replace("/");
}
