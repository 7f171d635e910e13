import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { rpc } from "#client/api/rpc.ts";
import { useI18n } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { useAction } from "#ui/hooks/use-action.ts";
import { cardStyles } from "../card-styles.ts";
import { CardNote } from "../card-texts.tsx";

export interface InstructionUndoProps {
  botId: string;
  versionId: string;
  /** What the bot has made of them. The server refuses to undo any later change. */
  instructions: string;
}

/** A bot has changed its own instructions. */
export function InstructionUndo({ botId, versionId, instructions }: InstructionUndoProps) {
  const { t } = useI18n();
  const { isBusy, run } = useAction();
  const [isRestored, setRestored] = useState(false);

  const input = { botId, versionId, expectedInstructions: instructions, undo: true };
  const restore = () =>
    rpc("bots/restoreInstructions", input).then(
      () => setRestored(true),
      () => showAlert(t("Could not restore instructions")),
    );

  return (
    <View style={[cardStyles.titleRow, styles.row]}>
      <CardNote>{t("Instructions updated")}</CardNote>
      <NativeActionButton
        label={isRestored ? t("Restored") : t("Undo")}
        prominence="plain"
        size="compact"
        disabled={isBusy || isRestored}
        onPress={() => void run(restore)}
        style={styles.button}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { gap: 4 },
  button: { alignSelf: "center", minHeight: 44, minWidth: 44 },
});
