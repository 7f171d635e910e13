import type { ViewStyle } from "react-native";

// Off screen the browser leaves out such a row, which else takes part in each search for what the
// pointer is over. Until it has been seen it counts as high as a row of two lines.
const containment: object = { contentVisibility: "auto", containIntrinsicHeight: "auto 62px" };
export const selfContained: ViewStyle = containment;
