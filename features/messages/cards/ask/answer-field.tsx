import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { FormError } from "#ui/controls/form-error.tsx";
import { useAction } from "#ui/hooks/use-action.ts";
import { CardField } from "./card-field.tsx";

export interface AnswerFieldProps {
  entry: string;
  onChangeEntry: (entry: string) => void;
  /** Rejects when the answer was not delivered. */
  onAnswer: (answer: string) => Promise<void>;
}

/** It keeps what was typed: the card changes with the message that comes back. */
export function AnswerField({ entry, onChangeEntry, onAnswer }: AnswerFieldProps) {
  const { t } = useI18n();
  const { isBusy, error, run } = useAction();
  const answer = entry.trim();

  function submit() {
    if (answer !== "") void run(() => onAnswer(answer), { fallback: t("Could not send answer") });
  }

  return (
    <>
      <CardField
        aria-label={t("Answer")}
        placeholder={t("Type your answer")}
        value={entry}
        onChangeText={onChangeEntry}
        editable={!isBusy}
        autoCapitalize="sentences"
        autoComplete="off"
        onSubmitEditing={submit}
      />
      <NativeActionButton
        label={t("Send answer")}
        onPress={submit}
        disabled={answer === ""}
        busy={isBusy}
        isGuarded
      />
      <FormError text={error} />
    </>
  );
}
