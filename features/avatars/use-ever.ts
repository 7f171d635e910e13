import { useState } from "react";

/** Whether it has ever been true. An avatar that has moved keeps its clock, to go on from there. */
export function useEver(isTrue: boolean): boolean {
  const [wasTrue, setWasTrue] = useState(isTrue);
  if (isTrue && !wasTrue) setWasTrue(true);
  return isTrue || wasTrue;
}
