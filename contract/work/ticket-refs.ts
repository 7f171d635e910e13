/** Ticket numbers are stored in 32 bits. */
const TICKET_NUMBER_MAX = 2_147_483_647;

export function ticketRef(prefix: string, number: number): string {
  return `${prefix}-${number}`;
}

/** Reads a reference such as "abc-12", for which people needn't press Shift. */
export function parseTicketRef(
  text: string,
  expectedPrefix?: string,
): { prefix: string; number: number } | null {
  const [, letters, digits] = /^([A-Za-z][A-Za-z0-9]*)-([1-9][0-9]*)$/.exec(text.trim()) ?? [];
  if (!letters || !digits) return null;
  const prefix = letters.toUpperCase();
  if (expectedPrefix !== undefined && expectedPrefix.trim().toUpperCase() !== prefix) return null;
  const number = Number(digits);
  return number > TICKET_NUMBER_MAX ? null : { prefix, number };
}
