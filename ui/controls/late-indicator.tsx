import { useEffect, useState } from "react";
import { ActivityIndicator } from "react-native";
import { useMobileTokens } from "../theme/appearance.ts";

/** Whoever waits less is only disturbed by a sign of it. */
const SHOWN_AFTER_MS = 500;

/** Says that something is on its way, to those who have to wait for it. */
export function LateIndicator() {
  const { mutedForeground } = useMobileTokens();
  const [isShown, setShown] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setShown(true), SHOWN_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  return isShown ? <ActivityIndicator color={mutedForeground} /> : null;
}
