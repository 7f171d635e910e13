import { useEffect, useEffectEvent } from "react";
import { StyleSheet, Text, View } from "react-native";
import type { VaultRevealed } from "#contract/tools/secrets.ts";
import { useI18n } from "#i18n/t.ts";
import { copyText } from "#platform/device/clipboard.ts";
import { useNoScreenCapture } from "#platform/device/screen-capture.ts";
import { Dialog, DialogButton } from "#ui/controls/dialog.tsx";
import { useAppForeground } from "#ui/hooks/foreground.ts";
import { presentMessageActionSheet } from "#ui/overlays/action-sheet.ts";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";

interface RevealedSecretProps {
  name: string;
  secret: VaultRevealed;
  onClose: () => void;
}

/**
 * Not a system alert: Android's can't be closed from code, so the secret would stay on top of the
 * chat that a tapped notification opens.
 */
export function RevealedSecret({ name, secret, onClose }: RevealedSecretProps) {
  const { t } = useI18n();
  const { foreground, mutedForeground } = useMobileTokens();
  const colorScheme = useResolvedAppearance();
  const isForeground = useAppForeground();
  const canBeShown = useNoScreenCapture();
  const closeUnseen = useEffectEvent(onClose);
  useEffect(() => {
    if (!isForeground) closeUnseen();
  }, [isForeground]);

  const fields = "fields" in secret ? secret.fields : [{ label: "", value: secret.value }];

  function copy() {
    onClose();
    if ("value" in secret) {
      void copyText(secret.value, "secret");
      return;
    }
    const actions = fields.map(({ label, value }) => ({
      text: t("Copy {label}", { label }),
      onPress: () => void copyText(value, "secret"),
    }));
    const labels = { title: name, cancel: t("Cancel"), more: t("More") };
    presentMessageActionSheet({ ...labels, actions, colorScheme });
  }

  if (!canBeShown) return null;
  return (
    <Dialog
      title={name}
      onClose={onClose}
      buttons={
        <>
          <DialogButton label={t("Copy")} disabled={false} onPress={copy} />
          <DialogButton label={t("Done")} disabled={false} onPress={onClose} />
        </>
      }
    >
      {fields.map(({ label, value }) => (
        <View key={label} style={styles.field}>
          {label ? (
            <Text style={[typeScale.caption, { color: mutedForeground }]}>{label}</Text>
          ) : null}
          <Text style={[typeScale.body, styles.value, { color: foreground }]}>{value}</Text>
        </View>
      ))}
    </Dialog>
  );
}

const styles = StyleSheet.create({
  field: { gap: 2 },
  value: { fontFamily: "monospace" },
});
