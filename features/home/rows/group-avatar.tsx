/*
 * Fits a group into the square of a single avatar. One member fills it, two stand on a diagonal
 * and three form a triangle. From four on, the last place of the triangle holds a count of those
 * left out. An empty group gets a symbol instead.
 */
import { memo } from "react";
import { StyleSheet, Text, View, type ViewStyle } from "react-native";
import type { GroupMember } from "#contract/bots/member.ts";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { runStatusOf } from "#shared/runs/run-status.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight } from "#ui/theme/tokens.ts";

export interface GroupAvatarProps {
  members: readonly GroupMember[];
  size?: number;
}

/** The members of a group in the room of one avatar. */
export const GroupAvatar = memo(function GroupAvatar({ members, size = 54 }: GroupAvatarProps) {
  const [first, ...others] = members;
  if (!first) return <NoMembers size={size} />;
  if (others.length === 0) return <MemberAvatar member={first} size={size} />;
  // At a size of 54, two members get 35 points each and more get 29. The rest, 19 or 25, is how
  // far a seat can move, so the outermost avatar ends exactly at the edge.
  const mini = Math.round(size * (members.length === 2 ? 0.65 : 0.54));
  const places = seats(members.length, size - mini);
  // The count takes a seat of its own, so one member fewer is shown. Four members give two avatars
  // and "+2", ten give two and "+8". A "+1" can't occur, as three members still have a seat each.
  const isFull = members.length > places.length;
  const shown = members.slice(0, isFull ? places.length - 1 : places.length);
  return (
    <View style={{ width: size, height: size }}>
      {shown.map((member, index) => (
        <View key={member.botId || index} style={[styles.seat, places[index]]}>
          <MemberAvatar member={member} size={mini} />
        </View>
      ))}
      {isFull ? (
        <View style={[styles.seat, places.at(-1)]}>
          <MoreMembers count={members.length - shown.length} size={mini} />
        </View>
      ) : null}
    </View>
  );
});

/** `far` is how far an avatar can be moved. */
function seats(count: number, far: number): ViewStyle[] {
  if (count === 2)
    return [
      { start: 0, top: 0 },
      { start: far, top: far },
    ];
  // Used for any count but two. The top avatar is centred by half the free room, and the other two
  // fill the lower corners.
  return [
    { start: far / 2, top: 0 },
    { start: 0, top: far },
    { start: far, top: far },
  ];
}

/**
 * A member without a bot id is identified by name, so that its avatar still has something to go
 * by.
 */
const MemberAvatar = ({ member, size }: { member: GroupMember; size: number }) => (
  <BotAvatar
    color={member.color}
    avatarSet={member.avatarSet}
    identity={member.botId || member.name}
    size={size}
    status={runStatusOf(member.status)}
  />
);

function NoMembers({ size }: { size: number }) {
  const { accent, mutedForeground } = useMobileTokens();
  return (
    <View style={[styles.circle, { width: size, height: size, backgroundColor: accent }]}>
      <Text aria-hidden style={{ fontSize: Math.round(size * 0.35), color: mutedForeground }}>
        👥
      </Text>
    </View>
  );
}

/**
 * The number is hidden from screen readers, like the symbol of an empty group, so the row around
 * it has to say what matters.
 */
function MoreMembers({ count, size }: { count: number; size: number }) {
  const { accent, foreground } = useMobileTokens();
  return (
    <View style={[styles.circle, { width: size, height: size, backgroundColor: accent }]}>
      <Text aria-hidden style={[styles.more, { color: foreground }]}>{`+${count}`}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  seat: { position: "absolute" },
  circle: { borderRadius: 999, alignItems: "center", justifyContent: "center" },
  more: { fontSize: 10, fontWeight: fontWeight.semibold },
});
