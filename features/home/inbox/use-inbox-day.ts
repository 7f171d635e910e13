import { useDeferredValue } from "react";
import { useToday } from "#ui/hooks/use-today.ts";

/**
 * The local midnight that began today. The first render's rows go without their dates: the first
 * `Intl.DateTimeFormat` is slow to make.
 */
export const useInboxDay = (): number | null => useDeferredValue<number | null>(useToday(), null);
