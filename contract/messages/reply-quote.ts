export const REPLY_QUOTE_MAX_LENGTH = 2000;

/** Cuts a quote to the longest that may be sent, never leaving half a character at its end. */
export function truncateReplyQuote(quote: string): string {
  return quote.slice(0, REPLY_QUOTE_MAX_LENGTH).replace(/[\uD800-\uDBFF]$/, "");
}
