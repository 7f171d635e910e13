/**
 * One character that ends an address written in a text, and may stand right before one: a backtick,
 * or a letter or sign of Chinese, Japanese and Korean, where no blank follows the address. Without the
 * flag `u`, so that it fits into the expressions of the parser's link detector.
 */
export const besideAddress =
  /[`\u2E80-\u9FFF\uAC00-\uD7FF\uF900-\uFAFF\uFF00-\uFFEF]|[\uD840-\uD8BF][\uDC00-\uDFFF]/;
