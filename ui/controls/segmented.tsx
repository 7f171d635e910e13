import { isSegmentedRowAvailable, SegmentedRow } from "#platform/controls/segmented.tsx";
import { useMobileTokens, useResolvedAppearance } from "../theme/appearance.ts";
import { SegmentedPills, type SegmentedProps } from "./segmented-pills.tsx";

/** Chooses one of a few values. It shows the one it is given until the caller gives another. */
export function NativeSegmentedControl<Value extends string>(props: SegmentedProps<Value>) {
  return props.options.length < 4 && isSegmentedRowAvailable() ? (
    <ComposeSegmentedControl {...props} />
  ) : (
    <SegmentedPills {...props} />
  );
}

function ComposeSegmentedControl<Value extends string>(props: SegmentedProps<Value>) {
  const appearance = useResolvedAppearance();
  const { foreground, mutedForeground, accent, chatUser, border } = useMobileTokens();
  const chosen = appearance === "light" ? accent : chatUser;
  return (
    <SegmentedRow
      {...props}
      colorScheme={appearance}
      colors={{ chosen, label: foreground, otherLabel: mutedForeground, border }}
    />
  );
}
