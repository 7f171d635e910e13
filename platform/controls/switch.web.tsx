import type { SwitchProps } from "./switch.tsx";

export type * from "./switch.tsx";

export function Switch({ value, onValueChange, disabled, colors, ...props }: SwitchProps) {
  return (
    <button
      type="button"
      role="switch"
      aria-checked={value}
      aria-label={props.accessibilityLabel}
      aria-description={props.accessibilityHint}
      disabled={disabled}
      onClick={() => onValueChange?.(!value)}
      style={{
        ...styles.track,
        opacity: disabled ? 0.38 : 1,
        cursor: disabled ? "default" : "pointer",
        backgroundColor: value ? colors.trackOn : colors.trackOff,
      }}
    >
      <span
        style={{
          ...styles.thumb,
          insetInlineStart: value ? 21 : 1,
          borderColor: props.thumbColor ?? colors.thumbOn,
        }}
      />
    </button>
  );
}

const styles = {
  track: {
    position: "relative",
    flexShrink: 0,
    width: 51,
    height: 31,
    margin: 0,
    padding: 0,
    border: "1px solid transparent", // forced colours paint it
    borderRadius: 16,
    transition: "background-color 160ms",
  },
  thumb: {
    position: "absolute",
    top: 1,
    border: "13.5px solid", // forced colours would take a background away
    borderRadius: 14,
    boxShadow: "0 1px 4px #0004",
    transition: "inset 160ms",
  },
} as const;
