import type { ComponentType } from "react";
import { later } from "./later.tsx";
import type { OwnSpaceOptions } from "./own-space.tsx";

/** For a screen about something that belongs to one space, such as a bot. */
export const laterInOwnSpace = <Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  options?: OwnSpaceOptions,
) =>
  later(async () => {
    const [{ inOwnSpace }, Screen] = await Promise.all([import("./own-space.tsx"), load()]);
    return inOwnSpace(Screen, options);
  });
