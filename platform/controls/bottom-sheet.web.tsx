import { type PointerEvent, useRef } from "react";
import { Modal, useWindowDimensions } from "react-native";
import { useFocusReturn } from "../input/use-focus-return.web.ts";
import { overlayColors, wideWindow } from "../look/overlay-look.ts";
import type { Sheet, SheetProps } from "./bottom-sheet.tsx";

export type * from "./bottom-sheet.tsx";

export const loadSheet = (): Sheet | Promise<Sheet | null> | null => BrowserSheet;

const closingDistance = 90;

/** In a wide window it stands in the middle, like a dialog, and can't be dragged. */
export function BrowserSheet({ label, backgroundColor, grip, onClose, children }: SheetProps) {
  const sheet = useRef<HTMLDivElement>(null);
  const dragFrom = useRef<number>(undefined);
  const isWide = useWindowDimensions().width >= wideWindow;
  useFocusReturn();

  async function hide() {
    const end = isWide ? { opacity: 0 } : { translate: "0 100%" };
    const motion = { duration: 160, easing: "ease-in", fill: "forwards" } as const;
    await sheet.current?.animate(end, motion).finished.catch(() => {}); // taken away meanwhile
  }

  const close = () => void hide().then(onClose);

  function moveTo(distance: number) {
    if (sheet.current) sheet.current.style.translate = `0 ${Math.max(0, distance)}px`;
  }

  function startDrag(event: PointerEvent) {
    dragFrom.current = event.clientY;
    event.currentTarget.setPointerCapture(event.pointerId);
  }

  function drag(event: PointerEvent) {
    if (dragFrom.current !== undefined) moveTo(event.clientY - dragFrom.current);
  }

  function endDrag(event: PointerEvent) {
    if (dragFrom.current === undefined) return;
    const distance = event.clientY - dragFrom.current;
    dragFrom.current = undefined;
    if (distance > closingDistance) close();
    else moveTo(0);
  }

  return (
    <Modal transparent animationType="none" aria-label={label} onRequestClose={close}>
      <div style={{ ...styles.backdrop, justifyContent: isWide ? "center" : "end" }}>
        <div style={styles.outside} onClick={close} />
        <div ref={sheet} style={{ ...(isWide ? styles.dialog : styles.sheet), backgroundColor }}>
          {isWide ? (
            <div style={styles.top} />
          ) : (
            <div
              style={styles.grip}
              onPointerDown={startDrag}
              onPointerMove={drag}
              onPointerUp={endDrag}
              onPointerCancel={endDrag}
            >
              {grip}
            </div>
          )}
          {children}
        </div>
      </div>
    </Modal>
  );
}

const sheet = {
  position: "relative",
  display: "flex",
  flexDirection: "column",
  width: "100%",
  maxWidth: 560,
  overflow: "hidden",
  boxShadow: `0 0 0 1px ${overlayColors.edge}, 0 8px 40px #0004`,
} as const;

const styles = {
  backdrop: {
    position: "absolute",
    inset: 0,
    display: "flex",
    flexDirection: "column",
    alignItems: "center",
    background: overlayColors.backdrop,
    animation: "backdrop-in 160ms",
  },
  outside: { position: "absolute", inset: 0 },
  sheet: {
    ...sheet,
    paddingBottom: "env(safe-area-inset-bottom)",
    borderRadius: "28px 28px 0 0",
    animation: "sheet-in 240ms cubic-bezier(0.2, 0.8, 0.2, 1)",
  },
  dialog: { ...sheet, borderRadius: 28, animation: "overlay-in 160ms ease-out" },
  top: { height: 16, flexShrink: 0 },
  grip: {
    display: "flex",
    flexDirection: "column",
    flexShrink: 0,
    touchAction: "none",
    WebkitUserSelect: "none", // as Safari calls it
    cursor: "grab",
  },
} as const;
