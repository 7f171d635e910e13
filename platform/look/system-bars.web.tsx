import type * as Phone from "./system-bars.tsx";

/** A page has none. */
export const SystemBars: typeof Phone.SystemBars = () => null;
