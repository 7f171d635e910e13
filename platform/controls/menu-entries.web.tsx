import { Image } from "react-native";
import { overlayColors } from "../look/overlay-look.ts";
import type { MenuAction } from "./menu.tsx";

interface MenuEntriesProps {
  actions: MenuAction[];
  onChoose: (action: MenuAction) => void;
}

/** The browser's entries. A submenu stands in the menu itself, below its title. */
export function MenuEntries({ actions, onChoose }: MenuEntriesProps) {
  return actions
    .filter((action) => !action.attributes?.hidden)
    .map((action, index, shown) => {
      const { id, title, subactions = [], displayInline, attributes } = action;
      const key = id ?? title;
      if (subactions.length === 0) {
        return <Entry key={key} action={action} onPress={() => onChoose(action)} />;
      }
      const entries = attributes?.disabled ? subactions.map(disabled) : subactions;
      // One line stands between two groups, and none at the menu's ends.
      const next = shown[index + 1];
      const isBeforeEntry = next !== undefined && (next.subactions ?? []).length === 0;
      const style = { ...(index > 0 && styles.lineAbove), ...(isBeforeEntry && styles.lineBelow) };
      return (
        <div key={key} role="group" aria-label={title} style={style}>
          {displayInline ? null : <div style={styles.heading}>{title}</div>}
          <MenuEntries actions={entries} onChoose={onChoose} />
        </div>
      );
    });
}

const disabled = (action: MenuAction): MenuAction => ({
  ...action,
  attributes: { ...action.attributes, disabled: true },
});

function Entry({ action, onPress }: { action: MenuAction; onPress: () => void }) {
  const { title, state, attributes, image, imageColor, titleColor } = action;
  const color = attributes?.destructive ? overlayColors.destructive : overlayColors.text;
  return (
    <button
      type="button"
      role={state ? "menuitemcheckbox" : "menuitem"}
      aria-checked={state && state === "on"}
      aria-disabled={attributes?.disabled}
      onClick={onPress}
      style={{
        ...styles.entry,
        color: titleColor ?? color,
        opacity: attributes?.disabled ? 0.4 : 1,
        cursor: attributes?.disabled ? "default" : "pointer",
      }}
    >
      {image === undefined || typeof image === "string" ? null : (
        <Image source={image} style={styles.image} tintColor={imageColor} />
      )}
      <span style={styles.title}>{title}</span>
      {state === "on" ? <span aria-hidden>✓</span> : null}
    </button>
  );
}

const styles = {
  lineAbove: { marginTop: 6, borderTop: `1px solid ${overlayColors.border}`, paddingTop: 6 },
  lineBelow: {
    marginBottom: 6,
    borderBottom: `1px solid ${overlayColors.border}`,
    paddingBottom: 6,
  },
  heading: { padding: "6px 12px", fontSize: 13, color: overlayColors.mutedText },
  image: { width: 24, height: 24 },
  title: { flex: 1, overflowWrap: "anywhere" },
  entry: {
    position: "relative",
    display: "flex",
    alignItems: "center",
    gap: 12,
    width: "100%",
    minHeight: 44,
    padding: "8px 12px",
    border: 0,
    borderRadius: 10,
    backgroundColor: "transparent",
    font: "inherit",
    fontSize: 16,
    textAlign: "start",
    outlineOffset: -2,
  },
} as const;
