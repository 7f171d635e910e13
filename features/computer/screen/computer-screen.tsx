import { Stack, useIsFocused } from "expo-router";
import { useEffect, useState, useSyncExternalStore } from "react";
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { displayName } from "#shared/text/display-names.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { FormError } from "#ui/controls/form-error.tsx";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { useAppForeground } from "#ui/hooks/foreground.ts";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { ComputerModePicker } from "../computer-mode-picker.tsx";
import { ScreenWebView } from "../page/screen-web-view.tsx";
import { type BotComputer, createBotComputer } from "./bot-computer.ts";
import { type ComputerState, isBooting, isRunning } from "./computer-state.ts";
import { computerLabel, controlLabel, previewPlaceholder } from "./computer-texts.ts";
import { ComputerWindow } from "./computer-window.tsx";
import { ControlButtons } from "./control-buttons.tsx";
import { ComputerMaintenanceActions } from "./maintenance-actions.tsx";
import { ScreenPlaceholder } from "./screen-placeholder.tsx";

/** A bot's remote computer: a live preview, who has control, and its maintenance. */
export function Computer() {
  const { t } = useI18n();
  const { botId = "", name } = useRouteParams<{ botId?: string; name?: string }>();
  if (!botId) return <NotFoundScreen />;
  return <Visit key={botId} botId={botId} name={displayName(name, t("Bot"))} />;
}

function useBotComputer(botId: string) {
  const [computer] = useState(() => createBotComputer(botId));
  const isForeground = useAppForeground();
  const isFocused = useIsFocused();
  useEffect(() => computer.start(), [computer]);
  useEffect(
    () => computer.setVisibility({ isForeground, isFocused }),
    [computer, isForeground, isFocused],
  );
  return { computer, state: useSyncExternalStore(computer.subscribe, computer.read) };
}

function Visit({ botId, name }: { botId: string; name: string }) {
  const { t } = useI18n();
  const { foreground } = useMobileTokens();
  const { computer, state } = useBotComputer(botId);
  const { status, screenError, bootsShown } = state;
  const title = computerLabel(status?.mode, name, t);
  const computerState = status?.state ?? (state.hasBootFailed ? "error" : undefined);
  const placeholder = screenError ?? previewPlaceholder(computerState, bootsShown > 0, t);
  const shown = { computer, state, placeholder };
  return (
    <SettingsPage>
      <Stack.Screen options={{ title }} />
      <View style={styles.stack}>
        {/* The window tells of them, too, and a screen reader would say each of its texts twice. */}
        {state.isWindowOpen ? null : <Failures computer={computer} state={state} />}
        <Preview {...shown} />
        <View style={styles.controls}>
          <View style={styles.control}>
            <Text
              role={state.isTakingControl || state.isWindowOpen ? undefined : "status"}
              style={[styles.status, { color: foreground }]}
            >
              {controlLabel(status, name, botId, t)}
            </Text>
            <ControlButtons
              state={state}
              canTake={!isBooting(state)}
              onTake={() => void computer.openComputer({ takeControl: true })}
              onRelease={(reason) => void computer.releaseComputer(reason)}
            />
          </View>
          <ComputerMaintenanceActions
            botId={botId}
            computer={status}
            onChanged={computer.refresh}
          />
        </View>
      </View>
      <ComputerModePicker
        value={status?.mode}
        disabled={state.modeSwitches > 0 || state.isTakingControl || isBooting(state)}
        onChange={(mode) => void computer.setComputerMode(mode)}
      />
      {state.isWindowOpen ? <ComputerWindow {...shown} title={title} /> : null}
    </SettingsPage>
  );
}

interface PartProps {
  computer: BotComputer;
  state: ComputerState;
}

function Failures({ computer, state }: PartProps) {
  const { t } = useI18n();
  const { destructive, mutedForeground } = useMobileTokens();
  const { status, error, screenError } = state;
  const hasFailed = !isBooting(state) && (state.hasBootFailed || status?.state === "error");
  const advice = t("Something went wrong while it was starting. Try again in a moment.");
  const muted = [typeScale.secondary, { color: mutedForeground }];
  return (
    <>
      {hasFailed && !isRunning(state) ? (
        <View role="alert" accessibilityLiveRegion="assertive" style={styles.failure}>
          <Text style={[typeScale.cardTitle, { color: destructive }]}>
            {t("Couldn't start the computer")}
          </Text>
          <Text style={muted}>{advice}</Text>
          {error ? <Text style={muted}>{error}</Text> : null}
        </View>
      ) : (
        <FormError text={error ?? (hasFailed ? advice : undefined)} />
      )}
      {isRunning(state) && screenError ? (
        <NativeActionButton
          label={t("Retry screen")}
          onPress={() => void computer.reloadScreen()}
        />
      ) : null}
      {hasFailed ? (
        <NativeActionButton
          label={t("Try again")}
          onPress={() => void computer.bootComputer({ showProgress: true })}
        />
      ) : null}
    </>
  );
}

function Preview({ computer, state, placeholder }: PartProps & { placeholder: string }) {
  const { t } = useI18n();
  const { card } = useMobileTokens();
  // On a phone held sideways the buttons under it should still be in view.
  const height = Math.max(220, Math.min(360, useWindowDimensions().height - 160));
  const { url, isWindowOpen, isForeground, screenError, reloads } = state;
  const isBusy = isBooting(state);
  return (
    <View style={[styles.preview, { height, backgroundColor: card }]}>
      {isWindowOpen ? (
        <ScreenPlaceholder text={t("Open in full window")} />
      ) : url && isForeground && isRunning(state) && !screenError ? (
        <ScreenWebView key={reloads} url={url} interactive={false} {...computer.pageEvents} />
      ) : (
        <ScreenPlaceholder text={placeholder} isBusy={isBusy} />
      )}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={isBusy ? placeholder : t("Open computer")}
        disabled={isBusy}
        onPress={() => void computer.openComputer({})}
        style={[StyleSheet.absoluteFill, styles.opener]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  stack: { gap: 12 },
  failure: { gap: 4 },
  preview: { borderRadius: 16, overflow: "hidden" },
  opener: { borderRadius: 16, outlineOffset: -2 },
  controls: { flexDirection: "row", flexWrap: "wrap", alignItems: "flex-end", gap: 8 },
  // In a language with long words the buttons go under the status line.
  control: {
    flex: 1,
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    alignContent: "center",
    gap: 8,
    minHeight: 44, // as tall as the buttons, also without one
  },
  status: { ...typeScale.secondary, flex: 1, minWidth: 96, paddingStart: 4 },
});
