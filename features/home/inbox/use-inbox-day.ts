import { useToday } from "#ui/hooks/use-today.ts";

/** The local midnight that began today. The rows tell their times as seen from it. */
export const useInboxDay = useToday;
