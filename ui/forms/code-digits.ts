export const CODE_LENGTH = 6;

/** A pasted code may be written with spaces or dashes. */
export const codeDigits = (typed: string) => typed.replaceAll(/\D/g, "").slice(0, CODE_LENGTH);
