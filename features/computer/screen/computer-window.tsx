import { useEffect, useRef, useState } from "react";
import {
  KeyboardAvoidingView,
  Modal,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useI18n } from "#i18n/t.ts";
import { canRunScriptsIn, type RemotePageHandle } from "#platform/media/remote-page.tsx";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { FormError } from "#ui/controls/form-error.tsx";
import { GlassIconButton } from "#ui/controls/glass.tsx";
import { useCloseOnLeave } from "#ui/hooks/leaving.ts";
import { tabletopLayout, useFoldRegions } from "#ui/split/fold-regions.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight, typeScale } from "#ui/theme/tokens.ts";
import { ComputerKeyboardBar } from "../keyboard/computer-keyboard-bar.tsx";
import {
  type ComputerKeyboardCommand,
  createComputerKeyboardBridge,
} from "../keyboard/keyboard-commands.ts";
import {
  computerKeyboardReadyProbe,
  computerKeyboardScript,
  isComputerKeyboardReadyMessage,
} from "../keyboard/keyboard-scripts.ts";
import { ScreenWebView } from "../page/screen-web-view.tsx";
import type { BotComputer } from "./bot-computer.ts";
import { type ComputerState, holdsControl, isBooting, isRunning } from "./computer-state.ts";
import { ControlButtons } from "./control-buttons.tsx";
import { ScreenPlaceholder } from "./screen-placeholder.tsx";

interface PartProps {
  computer: BotComputer;
  state: ComputerState;
}

/** The desktop over the whole window. Closing it doesn't give up control. */
export function ComputerWindow(props: PartProps & { title: string; placeholder: string }) {
  const { computer, state, title, placeholder } = props;
  const { t } = useI18n();
  const { background } = useMobileTokens();
  const { top, bottom, left, right } = useSafeAreaInsets();
  const { width, height } = useWindowDimensions();
  const folds = useFoldRegions();
  const fold = holdsControl(state.status, state.botId)
    ? tabletopLayout(width, height, folds)
    : null;
  const insets = { paddingTop: top, paddingBottom: bottom, paddingLeft: left, paddingRight: right };
  useCloseOnLeave(computer.closeWindow);
  return (
    <Modal
      aria-label={title}
      animationType="fade"
      supportedOrientations={["portrait", "landscape-left", "landscape-right"]}
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={computer.closeWindow}
    >
      <KeyboardAvoidingView
        behavior="padding"
        enabled={!fold}
        style={[styles.fill, { backgroundColor: background }]}
      >
        <View style={[styles.fill, insets]}>
          <Header computer={computer} state={state} title={title} />
          {state.loadedUrl && state.isForeground ? (
            <Desktop
              // Keys that wait for one page must never reach the next.
              key={state.keyboardSession}
              computer={computer}
              state={state}
              url={state.loadedUrl}
              belowFold={fold && { height: height - fold.top - bottom, paddingTop: fold.gap }}
            />
          ) : (
            <ScreenPlaceholder text={placeholder} isBusy={isBooting(state)}>
              {isRunning(state) && state.screenError ? (
                <NativeActionButton
                  label={t("Retry screen")}
                  style={styles.retry}
                  onPress={() => void computer.reloadScreen()}
                />
              ) : null}
            </ScreenPlaceholder>
          )}
        </View>
      </KeyboardAvoidingView>
    </Modal>
  );
}

function Header({ computer, state, title }: PartProps & { title: string }) {
  const { t } = useI18n();
  const { foreground, mutedForeground, success, secondary } = useMobileTokens();
  const { isInteractive, screenError, error } = state;
  return (
    <View style={styles.header}>
      <View style={styles.headerRow}>
        <View style={styles.wrapping}>
          <View style={styles.titles}>
            <Text role="heading" numberOfLines={1} style={[styles.title, { color: foreground }]}>
              {title}
            </Text>
            {holdsControl(state.status, state.botId) && !screenError ? (
              <Text
                role="status"
                accessibilityLiveRegion="polite"
                style={[typeScale.footnote, { color: isInteractive ? success : mutedForeground }]}
              >
                {isInteractive ? t("You have control") : t("Connecting…")}
              </Text>
            ) : null}
          </View>
          <ControlButtons
            state={state}
            onTake={() => void computer.bootComputer({ takeControl: true })}
            onRelease={(reason) => void computer.releaseComputer(reason)}
          />
        </View>
        <GlassIconButton
          accessibilityLabel={t("Close computer")}
          ios="xmark"
          android="close"
          size={44}
          fallbackStyle={{ backgroundColor: secondary }}
          onPress={computer.closeWindow}
        />
      </View>
      {/* The window covers the screen's own line, which would tell of a refused takeover. */}
      <FormError text={error ?? undefined} />
    </View>
  );
}

interface DesktopProps extends PartProps {
  url: string;
  /** On a device that is bent like a laptop, the keys lie in its lower half. */
  belowFold: { height: number; paddingTop: number } | null;
}

function Desktop({ computer, state, url, belowFold }: DesktopProps) {
  const page = useRef<RemotePageHandle>(null);
  const [bridge] = useState(createComputerKeyboardBridge);
  const session = String(state.keyboardSession);
  const hasKeys = holdsControl(state.status, state.botId) && canRunScriptsIn(url);
  const { isInteractive } = state;

  // The probe after the page's load gives up in time, and the page may connect later than that.
  useEffect(() => {
    if (hasKeys && !bridge.isReady()) page.current?.run(computerKeyboardReadyProbe(session));
  }, [hasKeys, bridge, session, isInteractive, state.url]);

  function run(commands: ComputerKeyboardCommand[]) {
    for (const command of commands) page.current?.run(computerKeyboardScript(command));
  }

  return (
    <>
      <ScreenWebView
        url={url}
        interactive={isInteractive}
        nativeKeyboard={hasKeys}
        keyboardSession={session}
        webViewRef={page}
        onKeyboardMessage={(text) => {
          if (isComputerKeyboardReadyMessage(text, session)) run(bridge.ready());
        }}
        {...computer.pageEvents}
      />
      <View style={belowFold}>
        {hasKeys && isInteractive ? (
          <ComputerKeyboardBar
            active={!state.isReleasing}
            onCommand={(command) => run(bridge.push(command))}
          />
        ) : null}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: { gap: 4, paddingStart: 16, paddingEnd: 8, paddingVertical: 8 },
  headerRow: { flexDirection: "row", gap: 8 },
  // In a language with long words the buttons go under the title.
  wrapping: { flex: 1, flexDirection: "row", flexWrap: "wrap", alignItems: "center", gap: 8 },
  titles: { flex: 1, minWidth: 112, minHeight: 44, justifyContent: "center" },
  title: { ...typeScale.secondary, fontWeight: fontWeight.medium },
  retry: { alignSelf: "center" },
});
