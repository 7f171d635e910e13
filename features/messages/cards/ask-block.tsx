import { Text, View } from "react-native";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import type { LoginFieldInput } from "#contract/tools/logins.ts";
import { useI18n } from "#i18n/t.ts";
import { unescapeCardTitle } from "#shared/tools/approval-titles.ts";
import { isSecretAskBlock } from "#shared/tools/asks.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import type { MessageActionProps } from "../types.ts";
import { AnswerField } from "./answer-field.tsx";
import { cardStyles } from "./card-styles.ts";
import { QuietLine } from "./quiet-line.tsx";
import { useAnswer } from "./use-answer.ts";
import { withShortMarkRuns } from "../markdown/budget.ts";

export interface AskBlockProps {
  ask: MessageBlockOf<"ask">;
  canAnswer: boolean;
  canDismiss: boolean;
  /** These reject when the answer was not delivered. */
  onAnswer: (answer: string, fields?: LoginFieldInput[]) => Promise<void>;
  onDismiss: () => Promise<void>;
  actionProps: MessageActionProps;
}

/** A question that is answered in one's own words. */
export function AskBlock(props: AskBlockProps) {
  const { t } = useI18n();
  const { ask, canAnswer, canDismiss, onAnswer, onDismiss, actionProps } = props;
  const tokens = useMobileTokens();
  const isSecret = isSecretAskBlock(ask);
  return (
    <View style={[cardStyles.card, { backgroundColor: tokens.card }]}>
      <View style={cardStyles.texts}>
        <Text {...actionProps} style={[typeScale.cardTitle, { color: tokens.cardForeground }]}>
          {withShortMarkRuns(unescapeCardTitle(ask.text))}
        </Text>
        {ask.detail && !isSecret ? <QuietLine text={ask.detail} /> : null}
      </View>
      {ask.status === "answered" ? (
        <AskOutcome ask={ask} />
      ) : !canAnswer ? (
        <QuietLine text={t("Waiting for this bot’s response.")} />
      ) : isSecret ? (
        <SecretRequest onDismiss={canDismiss ? onDismiss : undefined} />
      ) : (
        <AnswerField onAnswer={onAnswer} />
      )}
    </View>
  );
}

/** Secrets can't be typed here. Whoever started the run can let the bot go on without one. */
function SecretRequest({ onDismiss }: { onDismiss: AskBlockProps["onDismiss"] | undefined }) {
  const { t } = useI18n();
  const { isInactive, send } = useAnswer(async () => onDismiss?.());
  return (
    <>
      <QuietLine text={t("This can't be answered here yet.")} />
      {onDismiss ? (
        <NativeActionButton
          label={t("Dismiss")}
          prominence="secondary"
          busy={isInactive}
          onPress={() => void send("dismiss")}
        />
      ) : null}
    </>
  );
}

function AskOutcome({ ask }: Pick<AskBlockProps, "ask">) {
  const { t } = useI18n();
  const { success, mutedForeground } = useMobileTokens();
  const text = isSecretAskBlock(ask)
    ? t(ask.dismissed ? "Dismissed" : "Saved")
    : t("Answered: {answer}", { answer: ask.answer || t("Done") });
  return (
    <Text style={[cardStyles.outcome, { color: ask.dismissed ? mutedForeground : success }]}>
      {text}
    </Text>
  );
}
