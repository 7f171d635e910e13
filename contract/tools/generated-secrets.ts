/*
 * Checks requests to generate a secret, for a login or for a command variable. The rules for its
 * characters are optional and have their own schema. Which other fields must be present depends on
 * `type`, so that is checked across the whole object.
 */
import { z } from "zod";
import { BotSecretName } from "./secrets.ts";

export const GENERATED_SECRET_SYMBOLS = "!@#$%^&*-_=+?";

/**
 * The pattern for `allowedSymbols` takes ASCII punctuation only, without letters, digits or
 * blanks. Each kind of character is on unless it is set to false, so the last check fails only
 * when all four are switched off.
 */
export const GeneratedSecretRules = z
  .object({
    length: z.int().min(8).max(128).default(20),
    lowercase: z.boolean().default(true),
    uppercase: z.boolean().default(true),
    digits: z.boolean().default(true),
    symbols: z.boolean().default(true),
    allowedSymbols: z
      .string()
      .min(1)
      .max(32)
      .regex(/^[!-/:-@[-`{-~]*$/, "Use only punctuation characters")
      .optional(),
  })
  .refine(
    ({ lowercase, uppercase, digits, symbols }) => lowercase || uppercase || digits || symbols,
    "Allow at least one kind of character",
  );
export type GeneratedSecretRules = z.infer<typeof GeneratedSecretRules>;

/** The command variable that is saved beside a login. */
export function loginCommandName(credentialName: string): string {
  return `${credentialName}-password`;
}

/** Asks the server to make up a login's password or a command variable, and to store it. */
export const GenerateSecretInput = z
  .object({
    name: BotSecretName,
    type: z.enum(["login", "command"]),
    origin: z.string().min(1).max(2048).optional(),
    username: z.string().min(1).max(512).optional(),
    /** Also save the login's password as a command variable. */
    command: z.boolean().optional(),
    rules: GeneratedSecretRules.optional(),
  })
  .superRefine(({ name, type, origin, username, command }, context) => {
    // Adds an issue and goes on, so a login without site and username gets both messages at once.
    const report = (field: string, message: string) =>
      context.addIssue({ code: "custom", path: [field], message });

    if (type === "command") {
      // Even `false` is refused here; the field must be absent.
      if (command != null) {
        report("command", "Only a login can also be saved as a command variable");
      }
      if (origin != null || username != null) {
        report("type", "A command variable has no site or username");
      }
      // Without this return, a command variable would next be asked for a site and username.
      return;
    }
    if (origin == null) report("origin", "A login needs its site");
    if (username == null) report("username", "A login needs a username");
    // The derived name must pass the same schema as `name`. "-password" adds 9 characters, so 55
    // become 64.
    if (command === true && !BotSecretName.safeParse(loginCommandName(name)).success) {
      report("name", "Use a name of at most 55 characters to also save a command variable");
    }
  });
export type GenerateSecretInput = z.infer<typeof GenerateSecretInput>;
