import { systemFont } from "../look/overlay-look.ts";
import type { ActionSheetProps } from "./action-sheet.tsx";
import { BrowserSheet } from "./bottom-sheet.web.tsx";
import { moveFocus } from "./menu-focus.web.ts";

export type * from "./action-sheet.tsx";

export const isActionSheetAvailable = (): boolean => true;

/** The sheet goes at once: Safari lets a page copy only in the course of a press, not after an animation. */
const hide = async () => {};

export function ActionSheet(props: ActionSheetProps) {
  const { title, choices, selected, colors, colorScheme, onDismiss, onChoose } = props;
  return (
    <BrowserSheet
      label={title}
      backgroundColor={colors.container}
      grip={<div style={{ ...styles.grip, background: colors.grip }} />}
      onClose={onDismiss}
    >
      <div role="menu" onKeyDown={moveFocus} style={{ ...styles.list, colorScheme }}>
        {title ? <div style={{ ...styles.title, color: colors.text }}>{title}</div> : null}
        {choices.map((choice, index) => (
          <button
            key={choice}
            type="button"
            role={selected === undefined ? "menuitem" : "menuitemradio"}
            aria-checked={selected === undefined ? undefined : index === selected}
            onClick={() => onChoose(index, hide)}
            style={{ ...styles.choice, color: colors.text }}
          >
            <span style={styles.text}>{choice}</span>
            {index === selected ? <span aria-hidden>✓</span> : null}
          </button>
        ))}
      </div>
    </BrowserSheet>
  );
}

const styles = {
  grip: {
    alignSelf: "center",
    width: 32,
    height: 4,
    marginBlock: 16,
    borderRadius: 2,
    opacity: 0.4,
  },
  list: {
    boxSizing: "border-box",
    maxHeight: "80dvh",
    padding: "0 8px 16px",
    overflowY: "auto",
    fontFamily: systemFont,
  },
  title: { padding: "4px 12px 14px", fontSize: 17, fontWeight: 600, overflowWrap: "anywhere" },
  choice: {
    position: "relative",
    display: "flex",
    alignItems: "center",
    gap: 16,
    width: "100%",
    minHeight: 52,
    padding: "10px 12px",
    border: 0,
    borderRadius: 14,
    backgroundColor: "transparent",
    font: "inherit",
    fontSize: 16,
    textAlign: "start",
    cursor: "pointer",
    outlineOffset: -2,
  },
  text: { flex: 1, overflowWrap: "anywhere" },
} as const;
