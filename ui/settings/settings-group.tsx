/*
 * Arranges settings under headings, either as free content or as a card of rows with lines between
 * them. The card's group builds on the same heading and footer components that other screens can
 * use alone. Each component reads the themed styles and, where large text matters, switches to the
 * compact variants through `useStackedSettings`.
 */
import { Children, Fragment, isValidElement, type ReactNode } from "react";
import { Text, View } from "react-native";
import { useStackedSettings } from "../controls/text-scale.tsx";
import { useThemedStyles } from "../theme/appearance.ts";
import { createSettingsStyles } from "./settings-styles.ts";

interface TextChildren {
  children: ReactNode;
}

export function SettingsLabel({ children }: TextChildren) {
  const styles = useThemedStyles(createSettingsStyles);
  const stacked = useStackedSettings();
  return (
    <Text
      accessibilityRole="header"
      aria-level={2}
      style={[styles.groupLabel, stacked && styles.compactLabel]}
    >
      {children}
    </Text>
  );
}

export function SettingsFooter({ children }: TextChildren) {
  const styles = useThemedStyles(createSettingsStyles);
  const stacked = useStackedSettings();
  return <Text style={[styles.footer, stacked && styles.compactLabel]}>{children}</Text>;
}

/** A heading over something that is no row, such as a field or a segmented control. */
export function SettingsSection({ label, children }: TextChildren & { label?: string }) {
  const styles = useThemedStyles(createSettingsStyles);
  return (
    <View style={styles.group}>
      {label ? <SettingsLabel>{label}</SettingsLabel> : null}
      {children}
    </View>
  );
}

export interface SettingsGroupProps {
  /**
   * Drawn as the heading, and also the group's name for a screen reader unless
   * `accessibilityLabel` gives another.
   */
  label?: string;
  accessibilityLabel?: string;
  /**
   * Belongs to the rows: it disappears together with the card when there are none.
   */
  footer?: string;
  children?: ReactNode;
}

/** A card of rows. Without a row it draws nothing at all. */
export function SettingsGroup({ label, accessibilityLabel, footer, children }: SettingsGroupProps) {
  const styles = useThemedStyles(createSettingsStyles);
  const stacked = useStackedSettings();
  // `toArray` drops null and booleans and gives each element a key, and the filter drops bare
  // text. A row left out by a condition thus leaves no stray separator. A fragment counts as one
  // row, so no line is drawn between its contents, and a component that renders nothing still
  // counts.
  const rows = Children.toArray(children).filter((child) => isValidElement(child));
  // Must stay below the hooks, which have to run in the same order on every render, with rows or
  // without.
  if (rows.length === 0) return null;
  return (
    <View role="group" aria-label={accessibilityLabel ?? label} style={styles.group}>
      {label ? <SettingsLabel>{label}</SettingsLabel> : null}
      <View style={styles.card}>
        {rows.map((row, index) => (
          <Fragment key={row.key}>
            {index > 0 ? (
              <View style={[styles.separator, stacked && styles.compactSeparator]} />
            ) : null}
            {row}
          </Fragment>
        ))}
      </View>
      {footer ? <SettingsFooter>{footer}</SettingsFooter> : null}
    </View>
  );
}
