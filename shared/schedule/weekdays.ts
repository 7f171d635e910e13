/** As cron counts them, Sunday being 0, in the order in which people read a week. */
const WEEK = [1, 2, 3, 4, 5, 6, 0];

/** The days of a cron field such as "1-3,6". Nothing when it holds anything but days and ranges. */
export function cronWeekdays(field: string): number[] | undefined {
  const days = new Set<number>();
  for (const item of field.split(",")) {
    const [, from, to = from] = /^(\d+)(?:-(\d+))?$/.exec(item) ?? [];
    if (from === undefined || Number(from) > Number(to) || Number(to) > 7) return undefined;
    for (let day = Number(from); day <= Number(to); day += 1) days.add(day % 7);
  }
  return WEEK.filter((day) => days.has(day));
}

/** Whether days in the order of the week follow one another without a gap. */
export function isUnbrokenRun(days: readonly number[]): boolean {
  const start = WEEK.indexOf(days[0] ?? -1);
  return days.every((day, index) => day === WEEK[start + index]);
}
