/*
 * Describes with zod which analytics events exist and what each may carry. The smaller schemas are
 * closed lists of values, which the union at the end combines, with the event's name deciding
 * which other fields belong to it. Each type is inferred from the schema of the same name, so that
 * check and type change together.
 */
import { z } from "zod";
import { RUN_ERROR_KINDS, RunTriggerSchema } from "../messages/runs.ts";
import { SIGNUP_SURVEY_TEAM_SIZES, SIGNUP_SURVEY_USES } from "./signup-survey.ts";

/** The screens that clients report. */
export const AnalyticsScreen = z.enum([
  "home",
  "chat",
  "onboarding",
  "settings",
  "integrations",
  "artifacts",
  "board",
  "computer",
  "search",
  "bot_profile",
  "routine",
  "new_bot",
]);
export type AnalyticsScreen = z.infer<typeof AnalyticsScreen>;

export const AnalyticsSurface = z.enum(["web", "desktop", "ios", "android"]);
export type AnalyticsSurface = z.infer<typeof AnalyticsSurface>;

/**
 * Its fields are also spread into the screen_viewed event, so a field added here is required there
 * too, unless it is optional.
 */
export const AnalyticsScreenInput = z.strictObject({
  screen: AnalyticsScreen,
  surface: AnalyticsSurface,
});
export type AnalyticsScreenInput = z.infer<typeof AnalyticsScreenInput>;

/**
 * The schema of runs itself, so a trigger added there is accepted here at once.
 */
export const AnalyticsTrigger = RunTriggerSchema;
export type AnalyticsTrigger = z.infer<typeof AnalyticsTrigger>;

/**
 * The enum refuses unknown strings, so the sender has to turn any other kind into "other" first.
 */
export const AnalyticsErrorKind = z.enum([...RUN_ERROR_KINDS, "other"]);
export type AnalyticsErrorKind = z.infer<typeof AnalyticsErrorKind>;

/** With a key, by a sign-in at the provider, or with an OpenAI-compatible server. */
export const AnalyticsModelConnectMethod = z.enum(["api_key", "oauth", "compatible"]);
export type AnalyticsModelConnectMethod = z.infer<typeof AnalyticsModelConnectMethod>;

const run = { trigger: AnalyticsTrigger };
/**
 * A provider has 1 to 64 lower-case letters, digits and hyphens and doesn't start with a hyphen:
 * "my-server" passes, "My server" and a URL fail.
 */
const modelConnect = {
  method: AnalyticsModelConnectMethod,
  provider: z
    .string()
    .regex(/^[a-z0-9][a-z0-9-]{0,63}$/)
    .optional(),
};

/** The product events of the service. Strict, so that nothing personal can slip in. */
export const AnalyticsEvent = z.discriminatedUnion("name", [
  z.strictObject({ name: z.literal("account_created") }),
  z.strictObject({ name: z.literal("signed_in") }),
  z.strictObject({ name: z.literal("screen_viewed"), ...AnalyticsScreenInput.shape }),
  z.strictObject({ name: z.literal("message_sent"), ...run }),
  z.strictObject({ name: z.literal("run_started"), ...run }),
  z.strictObject({ name: z.literal("run_completed"), ...run }),
  z.strictObject({ name: z.literal("run_failed"), ...run, errorKind: AnalyticsErrorKind }),
  z.strictObject({ name: z.literal("model_connect_started"), ...modelConnect }),
  z.strictObject({ name: z.literal("model_connected"), ...modelConnect }),
  z.strictObject({
    name: z.literal("model_connect_failed"),
    ...modelConnect,
    errorKind: AnalyticsErrorKind,
  }),
  z.strictObject({
    name: z.literal("signup_survey_answered"),
    skipped: z.boolean(),
    use: z.enum(SIGNUP_SURVEY_USES).optional(),
    teamSize: z.enum(SIGNUP_SURVEY_TEAM_SIZES).optional(),
  }),
]);
/**
 * Checking the name narrows the type: errorKind, for example, exists only on the two failure
 * events.
 */
export type AnalyticsEvent = z.infer<typeof AnalyticsEvent>;
