import { Text } from "react-native";
import { useMobileTokens } from "../theme/appearance.ts";
import { typeScale } from "../theme/tokens.ts";

interface FormErrorProps {
  /** Lets the field that it is about name it. */
  id?: string;
  text: string | undefined;
}

/** Read out as soon as it appears. On a phone a text knows no "aria-live". */
export function FormError({ id, text }: FormErrorProps) {
  const { destructive } = useMobileTokens();
  if (!text) return null;
  return (
    <Text
      id={id}
      role="alert"
      accessibilityLiveRegion="assertive"
      style={[typeScale.secondary, { color: destructive }]}
    >
      {text}
    </Text>
  );
}
