import { useState } from "react";
import { StyleSheet, TextInput, type TextInputProps, View } from "react-native";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";

const takesTouches = () => true;

/** A field on a card. A long press in it pastes, and doesn't open the message's menu. */
export function CardField(input: Omit<TextInputProps, "ref">) {
  const tokens = useMobileTokens();
  const [isFocused, setFocused] = useState(false);
  return (
    <View onStartShouldSetResponder={takesTouches}>
      <TextInput
        placeholderTextColor={tokens.mutedForeground}
        returnKeyType="send"
        submitBehavior="submit"
        {...input}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        style={[
          styles.field,
          input.style,
          {
            color: tokens.foreground,
            backgroundColor: tokens.background,
            borderColor: isFocused ? tokens.ring : tokens.border,
          },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  field: {
    minHeight: 48,
    paddingHorizontal: 14,
    borderWidth: 1.5,
    borderRadius: 12,
    borderCurve: "continuous",
    fontSize: typeScale.body.fontSize,
  },
});
