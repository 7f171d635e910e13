import { z } from "zod";
import { codePointLength } from "../checks.ts";

/** Without a key in an input the stored one stays. */
export const OptionalApiKey = z.string().trim().min(1).max(8192).optional();

/** The version that the operator's change was based on. */
export const ExpectedVersion = z.int().min(0);

/** A text of the console, whose length counts characters. */
export function consoleText(maxLength: number) {
  const isShort = (text: string) => codePointLength(text) <= maxLength;
  return z.string().trim().refine(isShort, `最多 ${maxLength} 字`);
}
