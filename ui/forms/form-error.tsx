import { Text } from "react-native";
import { useThemedStyles } from "../theme/appearance.ts";
import { createFormStyles } from "./form-styles.ts";

interface FormErrorProps {
  /** Lets the field that it is about name it. */
  id?: string;
  text: string | undefined;
}

/** Read out as soon as it appears. On a phone a text knows no "aria-live". */
export function FormError({ id, text }: FormErrorProps) {
  const styles = useThemedStyles(createFormStyles);
  if (!text) return null;
  return (
    <Text id={id} role="alert" accessibilityLiveRegion="assertive" style={styles.error}>
      {text}
    </Text>
  );
}
