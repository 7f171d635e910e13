/**
 * Goes onto a row of many buttons. On a page, the Tab key then leads to one of them, and the arrow
 * keys from there to the others. Phones have no use for it.
 */
export const rowKeys: object = {};

/** Goes onto each of them, or onto whatever else the arrow keys lead to. */
export const tabStop = (_isTabStop: boolean): object => ({});
