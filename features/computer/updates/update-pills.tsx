/*
 * Floats a column of pills, one per job, over the open screen, and shows a sheet for the job whose
 * id is `openId`. A press only calls `computerUpdates.open`; the new snapshot then comes back
 * through the props and brings the sheet. The column reports its measured height to the frame, so
 * that other parts can know how much room it takes.
 */
import { useEffect } from "react";
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from "react-native";
import type { ComputerUpdate } from "#contract/computers/computer.ts";
import { useI18n } from "#i18n/t.ts";
import {
  computerUpdateNeedsAttention,
  type ComputerUpdatesSnapshot,
} from "#shared/computer/computer-updates.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { setUpdatePillsHeight, useUpdatePillsTop } from "#ui/frame/call-room.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight, typeScale } from "#ui/theme/tokens.ts";
import { computerUpdates } from "./computer-updates.ts";
import { UpdateSheet } from "./update-sheet.tsx";
import { stageLabels, updateTitle } from "./update-texts.ts";

/** One pill for each job above the open screen, and the sheet of the one that was pressed. */
export function UpdatePills({ updates, openId }: ComputerUpdatesSnapshot) {
  const top = useUpdatePillsTop();
  // Once the last job is gone the pills unmount and no further layout event comes, so the height
  // has to be set back to 0 here.
  useEffect(() => () => setUpdatePillsHeight(0), []);
  // Undefined when no sheet is open, and also when the open job has left the list, which closes
  // its sheet.
  const open = updates.find(({ id }) => id === openId);
  // With "box-none" the column itself takes no touches: presses beside the pills reach the screen
  // below, while the pills can still be pressed.
  return (
    <>
      <View
        pointerEvents="box-none"
        onLayout={({ nativeEvent }) => setUpdatePillsHeight(nativeEvent.layout.height)}
        style={[styles.column, { top }]}
      >
        {updates.map((job) => (
          <Pill key={job.id} job={job} />
        ))}
      </View>
      {open ? <UpdateSheet job={open} /> : null}
    </>
  );
}

/**
 * Shows a warning in place of the spinner once the job needs attention. The title may take two
 * lines, the stage one.
 */
function Pill({ job }: { job: ComputerUpdate }) {
  const { t } = useI18n();
  const { glassFill, glassStroke, foreground, mutedForeground, warning } = useMobileTokens();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => computerUpdates.open(job.id)}
      style={[styles.pill, { backgroundColor: glassFill, borderColor: glassStroke }]}
    >
      {computerUpdateNeedsAttention(job) ? (
        <NativeSymbol ios="exclamationmark.triangle.fill" android="warning" color={warning} />
      ) : (
        <ActivityIndicator aria-hidden size="small" color={mutedForeground} />
      )}
      <View style={styles.texts}>
        <Text numberOfLines={2} style={[styles.title, { color: foreground }]}>
          {updateTitle(job, t)}
        </Text>
        <Text numberOfLines={1} style={[typeScale.footnote, { color: mutedForeground }]}>
          {stageLabels(t)[job.stage]}
        </Text>
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  column: {
    position: "absolute",
    left: 16,
    right: 16,
    alignItems: "center",
    gap: 8,
    paddingTop: 8,
  },
  pill: {
    maxWidth: "100%",
    minHeight: 48,
    flexDirection: "row",
    alignItems: "center",
    gap: 10,
    paddingStart: 14,
    paddingEnd: 20,
    paddingVertical: 6,
    borderWidth: 1,
    borderRadius: 24,
    boxShadow: "0 4px 16px rgba(0, 0, 0, 0.18)",
  },
  texts: { flexShrink: 1 },
  title: { ...typeScale.caption, fontWeight: fontWeight.semibold },
});
