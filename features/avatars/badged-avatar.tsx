import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { avatarWorkingDot } from "#shared/avatars/working-dot.ts";
import { isRunWorking } from "#shared/runs/run-status.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import type { BotAvatarProps } from "./bot-avatar.tsx";

/** A bot that writes, or whose motion shows its work anyway, needs no dot. */
export const showsWorkingDot = (props: Pick<BotAvatarProps, "status" | "composing" | "motion">) =>
  isRunWorking(props.status) && !props.composing && props.motion !== "running";

interface BadgedAvatarProps {
  size: number;
  isWorking: boolean;
  isMuted: boolean;
  /** In place of the theme's. */
  badgeColors?: BadgeColors;
  children: ReactNode;
}

export interface BadgeColors {
  border: string;
  fill: string;
  symbol: string;
}

/** The square of an avatar, with the signs at its corners. */
export const BadgedAvatar = ({
  size,
  isWorking,
  isMuted,
  badgeColors,
  children,
}: BadgedAvatarProps) => (
  <View style={{ width: size, height: size }}>
    {children}
    {isWorking ? <WorkingDot size={size} isMuted={isMuted} /> : null}
    {isMuted ? <MutedBadge size={size} colors={badgeColors} /> : null}
  </View>
);

/** Makes room for the badge by moving to the other side. */
function WorkingDot({ size, isMuted }: Pick<BadgedAvatarProps, "size" | "isMuted">) {
  const { t } = useI18n();
  const { background, workingDot } = useMobileTokens();
  const { diameter, inset, ring } = avatarWorkingDot(size);
  const edge = inset - ring;
  return (
    <View
      role="img"
      aria-label={t("Working")}
      style={[
        styles.round,
        {
          width: diameter + 2 * ring,
          height: diameter + 2 * ring,
          borderWidth: ring,
          borderColor: background,
          backgroundColor: workingDot,
          bottom: edge,
        },
        isMuted ? { left: edge } : { right: edge },
      ]}
    />
  );
}

function MutedBadge({ size, colors }: { size: number; colors: BadgeColors | undefined }) {
  const { t } = useI18n();
  const { background, secondary, foreground } = useMobileTokens();
  const { border, fill, symbol } = colors ?? {
    border: background,
    fill: secondary,
    symbol: foreground,
  };
  const side = Math.max(14, Math.round(size * 0.34));
  return (
    <View
      accessible
      role="img"
      aria-label={t("Notifications silenced")}
      style={[styles.round, styles.badge, { width: side, height: side, backgroundColor: border }]}
    >
      {/* The color is translucent: without a ground of its own it would take on the avatar's. */}
      <View style={[styles.badgeFill, { backgroundColor: fill }]}>
        <NativeSymbol
          ios="bell.slash.fill"
          android="notifications-off"
          size={Math.max(8, Math.round(size * 0.17))}
          color={symbol}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  round: { position: "absolute", borderRadius: 100 },
  badge: { right: -2, bottom: -2, padding: 2 },
  badgeFill: { flex: 1, alignItems: "center", justifyContent: "center", borderRadius: 100 },
});
