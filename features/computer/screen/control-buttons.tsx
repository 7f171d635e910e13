/*
 * Shows the person the button that takes control of a computer, or the ones that give it back.
 * `ControlButtons` picks by state: holding control leads to `ComputerReleaseActions`, a takeover
 * that needs a stop first leads to nothing, and any other state leads to "Take control". The
 * presses go to the parent's callbacks, so nothing here changes the state.
 */
import { StyleSheet, View } from "react-native";
import type { ComputerReleaseReason } from "#contract/computers/computer.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton, type NativeActionButtonProps } from "#ui/controls/button.tsx";
import { type ComputerState, holdsControl, takeoverNeedsStop } from "./computer-state.ts";

interface ReleaseProps {
  /** A bot waits for the person, and wants to know how it went. */
  takeoverRequested: boolean;
  /**
   * Called without a reason for a plain release; "skipped" and "done" are sent only when a
   * takeover was requested.
   */
  onRelease: (reason?: ComputerReleaseReason) => void;
}

/**
 * The props are spread last, so a `fill` or `style` from the caller replaces these defaults.
 */
const Button = (props: NativeActionButtonProps) => (
  <NativeActionButton fill={false} style={styles.button} {...props} />
);

export function ComputerReleaseActions({ takeoverRequested, onRelease }: ReleaseProps) {
  const { t } = useI18n();
  if (!takeoverRequested) {
    return <Button label={t("Release")} prominence="secondary" onPress={() => onRelease()} />;
  }
  return (
    <View style={styles.pair}>
      <Button label={t("Skip")} prominence="secondary" onPress={() => onRelease("skipped")} />
      <Button label={t("I’m done")} onPress={() => onRelease("done")} />
    </View>
  );
}

interface ControlButtonsProps extends Pick<ReleaseProps, "onRelease"> {
  state: ComputerState;
  canTake?: boolean;
  onTake: () => void;
}

/** "Take control", or the ways to give it back. */
export function ControlButtons({ state, canTake = true, onTake, onRelease }: ControlButtonsProps) {
  const { t } = useI18n();
  const { status, botId } = state;
  if (status && holdsControl(status, botId)) {
    return (
      <ComputerReleaseActions takeoverRequested={status.takeoverRequested} onRelease={onRelease} />
    );
  }
  // Has to come after the check for held control: a person who holds it must still get the buttons
  // to release it.
  if (takeoverNeedsStop(status)) return null;
  return (
    <Button
      label={t("Take control")}
      busy={state.isTakingControl}
      // Control of the computer that is being left would stay with the person.
      disabled={!canTake || state.modeSwitches > 0}
      onPress={onTake}
    />
  );
}

const styles = StyleSheet.create({
  pair: { flexDirection: "row", gap: 8 },
  button: { alignSelf: "center", minHeight: 44, paddingVertical: 8, paddingHorizontal: 14 },
});
