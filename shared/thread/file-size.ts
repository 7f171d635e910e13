/**
 * Splits a count of bytes into a rounded amount and a unit, in steps of 1024, and can join both
 * into one text.
 */
const UNITS = ["B", "KB", "MB", "GB", "TB"] as const;

export interface FileSizeParts {
  amount: string;
  unit: (typeof UNITS)[number];
}

const oneDecimal = (value: number) => Math.round(value * 10) / 10;

export function fileSizeParts(bytes: number, locale?: string): FileSizeParts | null {
  // The formatter turns this null into an empty text.
  if (!Number.isFinite(bytes) || bytes < 0) return null;
  let value = bytes;
  let index = 0;
  // Stops at the last unit, so 2048 TB stays as it is.
  const isLarge = () => value >= 1024 && index < UNITS.length - 1;
  while (isLarge()) {
    value /= 1024;
    index += 1;
  }
  if (index === 0) return { amount: String(Math.round(value)), unit: "B" };
  value = oneDecimal(value);
  // 1,023.96 KB has become 1,024 KB by now.
  if (isLarge()) {
    // That 1,024 KB becomes 1 MB.
    value = oneDecimal(value / 1024);
    index += 1;
  }
  const amount = locale
    ? new Intl.NumberFormat(locale, { maximumFractionDigits: 1 }).format(value)
    : String(value);
  return { amount, unit: UNITS[index] ?? "TB" };
}

export function formatFileSize(bytes: number): string {
  const parts = fileSizeParts(bytes);
  return parts ? `${parts.amount} ${parts.unit}` : "";
}
