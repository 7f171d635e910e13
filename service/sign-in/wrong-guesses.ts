const allowed = 10;
const period = 15 * 60_000;

/** Counts wrong codes and passwords for each e-mail address, whoever sends them. */
export function countWrongGuesses(now: () => number) {
  const wrongAt = new Map<string, number[]>();
  const recent = (address: string) =>
    (wrongAt.get(address) ?? []).filter((time) => time > now() - period);
  return {
    areTooMany: (address: string) => recent(address).length >= allowed,
    add: (address: string) => void wrongAt.set(address, [...recent(address), now()]),
    forget: (address: string) => void wrongAt.delete(address),
  };
}
