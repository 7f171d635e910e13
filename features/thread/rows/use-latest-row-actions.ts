import { useStableActions } from "#ui/hooks/use-latest.ts";
import type { ThreadRowActions } from "../types.ts";

/** One set of callbacks for all rows: no row is drawn again because the screen was. */
export const useLatestRowActions = (actions: ThreadRowActions): ThreadRowActions =>
  useStableActions(actions);
