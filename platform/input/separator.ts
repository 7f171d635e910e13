export interface SeparatorProps {
  label: string;
  value: number;
  min: number;
  max: number;
  onChange: (value: number) => void;
}

/** For the movable edge of a pane. On a phone it can only be dragged, and is nothing to hear. */
export const separator = (_props: SeparatorProps): object => ({
  "aria-hidden": true,
  importantForAccessibility: "no-hide-descendants",
});
