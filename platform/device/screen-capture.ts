import { allowScreenCaptureAsync, preventScreenCaptureAsync } from "expo-screen-capture";
import { useEffect, useState } from "react";

/**
 * While the component is mounted, the app is left out of screenshots, recordings and the app
 * switcher. True once that holds: a `Modal` has to wait for it, since its window takes the setting
 * over only when it opens.
 */
export function useNoScreenCapture(): boolean {
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    const end = () => setReady(true);
    preventScreenCaptureAsync().then(end, end);
    return () => void allowScreenCaptureAsync().catch(() => {});
  }, []);
  return isReady;
}
