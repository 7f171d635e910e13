import type { ThreadsSendInput } from "#contract/catalogue/send-input.ts";
import type { Turn } from "./steps.ts";
import type { Workplace } from "./workplace.ts";

/** One thing that the bots can show. */
export interface Trick {
  /** What the user writes for it. */
  word: string;
  shows: string;
  turn?: (place: Workplace) => Turn;
  refusal?: (message: ThreadsSendInput) => Error | undefined;
}
