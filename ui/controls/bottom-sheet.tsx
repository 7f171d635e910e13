import { type ReactNode, useEffect, useRef, useState } from "react";
import { Keyboard, ScrollView, StyleSheet, useWindowDimensions, View } from "react-native";
import { loadSheet, type Sheet } from "#platform/controls/bottom-sheet.tsx";
import { useCloseOnLeave } from "../hooks/leaving.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { WIDE_WINDOW } from "../theme/wide-window.ts";

const loading = loadSheet();
let available = loading instanceof Promise ? undefined : loading;

/**
 * The platform's sheet for `NativeSheet`. Undefined while it loads: draw nothing. Null where the
 * device has none: draw a modal of your own.
 */
export function useNativeSheet(): Sheet | null | undefined {
  // In an object, since a component is a function, which a state would call.
  const [state, setState] = useState({ sheet: available });
  useEffect(() => {
    if (!(loading instanceof Promise)) return undefined;
    let gone = false;
    async function settle(load: Promise<Sheet | null>) {
      available = await load;
      if (!gone) setState({ sheet: available });
    }
    void settle(loading);
    return () => {
      gone = true;
    };
  }, []);
  return state.sheet;
}

const sheetBodyLimit = (windowHeight: number, keyboardHeight: number) =>
  Math.max(0, windowHeight * 0.9 - keyboardHeight - 48);

export interface NativeSheetProps {
  /** From `useNativeSheet`. */
  Sheet: Sheet;
  children: ReactNode;
  /** Called once, when the sheet has closed. Take it away then. */
  onClose: () => void;
  /** As tall as the window allows, whatever it holds. In a wide window that would leave a void. */
  expanded?: boolean;
  label: string;
}

export function NativeSheet({
  Sheet,
  children,
  onClose,
  expanded = false,
  label,
}: NativeSheetProps) {
  const tokens = useMobileTokens();
  const { width, height } = useWindowDimensions();
  const limit = sheetBodyLimit(height, useKeyboardHeight());
  const fillsWindow = expanded && width < WIDE_WINDOW;
  const closed = useRef(false);

  function closeOnce() {
    if (closed.current) return;
    closed.current = true;
    onClose();
  }

  useCloseOnLeave(closeOnce);

  return (
    <Sheet
      label={label}
      backgroundColor={tokens.card}
      grip={<View style={[styles.grip, { backgroundColor: tokens.mutedForeground }]} />}
      onClose={closeOnce}
    >
      <View
        accessibilityViewIsModal
        accessibilityLabel={label}
        style={{ maxHeight: limit, height: fillsWindow ? limit : undefined }}
      >
        <ScrollView style={styles.scroll} keyboardShouldPersistTaps="handled" nestedScrollEnabled>
          {children}
        </ScrollView>
      </View>
    </Sheet>
  );
}

function useKeyboardHeight() {
  const [height, setHeight] = useState(0);
  useEffect(() => {
    const shown = Keyboard.addListener("keyboardDidShow", (event) =>
      setHeight(event.endCoordinates.height),
    );
    const hidden = Keyboard.addListener("keyboardDidHide", () => setHeight(0));
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, []);
  return height;
}

const styles = StyleSheet.create({
  grip: {
    alignSelf: "center",
    width: 32,
    height: 4,
    marginTop: 16,
    marginBottom: 10,
    borderRadius: 2,
    opacity: 0.4,
  },
  scroll: { flexGrow: 0 },
});
