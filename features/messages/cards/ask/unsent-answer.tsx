import { useI18n } from "#i18n/t.ts";
import { copyText } from "#platform/device/clipboard.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { CardNote } from "../card-texts.tsx";

/** Gives back what was being written when the question was closed, as by an answer from elsewhere. */
export function UnsentAnswer({ text }: { text: string }) {
  const { t } = useI18n();
  return (
    <>
      <CardNote>{text}</CardNote>
      <NativeActionButton
        label={t("Copy")}
        prominence="secondary"
        fill={false}
        onPress={() => void copyText(text)}
      />
    </>
  );
}
