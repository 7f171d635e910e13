import type { ReactNode } from "react";
import { type StyleProp, Text, type TextStyle } from "react-native";
import { useMobileTokens } from "../theme/appearance.ts";
import { typeScale } from "../theme/tokens.ts";
import { ErrorBoundary } from "./error-boundary.tsx";

interface RowBoundaryProps {
  /** What the row shows. When that changes, the row is tried again. */
  record: unknown;
  /** Stands in the row's place. */
  notice: string;
  style?: StyleProp<TextStyle>;
  children: ReactNode;
}

/** A row of a list that can't be rendered becomes one quiet line, and is reported. */
export const RowBoundary = ({ record, children, ...line }: RowBoundaryProps) => (
  <ErrorBoundary record={record} fallback={() => <FailedRow {...line} />}>
    {children}
  </ErrorBoundary>
);

function FailedRow({ notice, style }: Pick<RowBoundaryProps, "notice" | "style">) {
  const { mutedForeground } = useMobileTokens();
  return <Text style={[typeScale.secondary, { color: mutedForeground }, style]}>{notice}</Text>;
}
