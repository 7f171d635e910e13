import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { needsTimeSeparator } from "#shared/thread/transcript.ts";
import { TimeSeparator } from "../message-row/time-separator.tsx";

interface UnsentTimeProps {
  previous: string | undefined;
  isSending: boolean;
}

/**
 * Above the first message that the server doesn't have yet, after that of `previous`. Its copy will
 * have a time there, too, and the chat would jump when that comes. One that waits since an earlier
 * visit has none until it leaves: this is not when it was written.
 */
export function UnsentTime({ previous, isSending }: UnsentTimeProps) {
  const [hasLeft, setHasLeft] = useState(isSending);
  if (isSending && !hasLeft) setHasLeft(true);
  return hasLeft ? <PresentTime previous={previous} /> : null;
}

function PresentTime({ previous }: Pick<UnsentTimeProps, "previous">) {
  const [now] = useState(() => new Date().toISOString());
  if (!needsTimeSeparator(now, previous)) return null;
  return (
    <View style={styles.time}>
      <TimeSeparator createdAt={now} />
    </View>
  );
}

const styles = StyleSheet.create({
  // The gap that the bubble has above it belongs above the time.
  time: { marginTop: 12, marginBottom: -12 },
});
