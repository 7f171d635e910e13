import { later } from "#ui/frame/later.tsx";
import { type ComponentType, useState } from "react";

/**
 * The moving form of an avatar brings the animation library along, so it comes only once an avatar
 * has to move. The still form stands there until then, and stays if the script can't be fetched:
 * motion is not worth an error's screen.
 */
export const laterMotion = <Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  Still: ComponentType<Props>,
) => later(() => load().catch(() => Still), Still);

/** Whether it has ever been true. An avatar that has moved keeps its clock, to go on from there. */
export function useEver(isTrue: boolean): boolean {
  const [wasTrue, setWasTrue] = useState(isTrue);
  if (isTrue && !wasTrue) setWasTrue(true);
  return isTrue || wasTrue;
}
