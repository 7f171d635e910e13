import { useState } from "react";
import { StyleSheet, Text, TextInput, View } from "react-native";
import { errorText } from "#client/errors/error-text.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";

export interface AnswerFieldProps {
  /** Rejects when the answer was not delivered. */
  onAnswer: (answer: string) => Promise<void>;
}

export function AnswerField({ onAnswer }: AnswerFieldProps) {
  const { t } = useI18n();
  const tokens = useMobileTokens();
  const [entry, setEntry] = useState("");
  const [error, setError] = useState("");
  const [isSending, setSending] = useState(false);
  const [isFocused, setFocused] = useState(false);
  const answer = entry.trim();

  async function submit() {
    if (isSending || answer === "") return;
    setSending(true);
    setError("");
    try {
      await onAnswer(answer); // the card changes with the message that comes back
    } catch (failure) {
      setError(errorText(failure, t("Could not send answer")));
    }
    setSending(false);
  }

  return (
    <View style={styles.answer}>
      <TextInput
        aria-label={t("Answer")}
        placeholder={t("Type your answer")}
        placeholderTextColor={tokens.mutedForeground}
        value={entry}
        onChangeText={setEntry}
        editable={!isSending}
        autoCapitalize="sentences"
        autoComplete="off"
        returnKeyType="send"
        submitBehavior="submit"
        onSubmitEditing={() => void submit()}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        style={[
          styles.field,
          {
            color: tokens.foreground,
            backgroundColor: tokens.background,
            borderColor: isFocused ? tokens.ring : tokens.border,
          },
        ]}
      />
      <NativeActionButton
        label={t("Send answer")}
        onPress={() => void submit()}
        disabled={answer === ""}
        busy={isSending}
      />
      {error ? (
        <Text role="alert" style={[typeScale.secondary, { color: tokens.destructive }]}>
          {error}
        </Text>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  answer: { gap: 10 },
  field: {
    minHeight: 48,
    paddingHorizontal: 14,
    borderWidth: 1.5,
    borderRadius: 12,
    borderCurve: "continuous",
    fontSize: typeScale.body.fontSize,
  },
});
