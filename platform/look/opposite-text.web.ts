import type { TextStyle } from "react-native";

/** Browsers align each text by its own first letter. */
export const oppositeText: TextStyle = { width: "100%" };
