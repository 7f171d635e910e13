/** Stands in a routine's list of cron expressions for one run at a stored instant. */
export const ONCE_ROUTINE_CRON = "@once";

export const isOneShotRoutineCron = (expression: string): boolean =>
  expression.trim() === ONCE_ROUTINE_CRON;

export function isOneShotRoutineCrons(expressions: readonly string[]): boolean {
  return expressions.length === 1 && expressions.every(isOneShotRoutineCron);
}

/** One run and a repetition exclude each other. */
export function hasMixedOneShotSchedule(expressions: readonly string[]): boolean {
  return expressions.length > 1 && expressions.some(isOneShotRoutineCron);
}
