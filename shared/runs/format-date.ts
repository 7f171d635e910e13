/** To make one takes some milliseconds, on a phone many. */
const formats = new Map<string, Intl.DateTimeFormat>();

/** Fails when the device doesn't know the locale. */
export function dateFormat(
  locale: string,
  options: Intl.DateTimeFormatOptions,
): Intl.DateTimeFormat {
  // A format keeps to the time zone in which it was made, while its owner may travel on.
  const zone = new Date().getTimezoneOffset();
  const key = `${locale} ${zone} ${JSON.stringify(options)}`;
  const format = formats.get(key) ?? new Intl.DateTimeFormat(locale, options);
  formats.set(key, format);
  return format;
}

/** In English where the device doesn't know the locale. */
export function formatDate(
  date: Date,
  locale: string,
  options: Intl.DateTimeFormatOptions,
): string {
  if (Number.isNaN(date.getTime())) return "";
  try {
    return dateFormat(locale, options).format(date);
  } catch {
    return dateFormat("en-US", options).format(date);
  }
}
