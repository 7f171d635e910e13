/*
 * Describes the log of web searches and page fetches as it is filtered, paged and read. A filter
 * goes in and a page of entries comes back; the page's `nextCursor` is passed as `before` in the
 * next filter to continue the list. The entries hold outcome, timing and sizes, but not the query
 * or URL, which has a schema of its own.
 */
import { z } from "zod";
import { UtcDateTime } from "../checks.ts";
import { WebProviderIdSchema } from "./web-search.ts";

/** The log of what bots searched and fetched. */

export const WebRequestErrorCodeSchema = z.enum([
  "http_error",
  "invalid_response",
  "empty_content",
  "invalid_input",
  "network_error",
  "configuration_error",
  "disabled",
  "timeout",
  "provider_error",
  "cancelled",
]);
export type WebRequestErrorCode = z.infer<typeof WebRequestErrorCodeSchema>;

/**
 * "cancelled" stands both here and among the error codes. The entry schema checks `status` and
 * `errorCode` separately, so parsing doesn't prove that the two agree.
 */
export const PlatformWebRequestStatusSchema = z.enum([
  "pending",
  "success",
  "empty",
  "error",
  "cancelled",
]);
export type PlatformWebRequestStatus = z.infer<typeof PlatformWebRequestStatusSchema>;

export const PlatformWebOperationSchema = z.enum(["search", "fetch"]);
export type PlatformWebOperation = z.infer<typeof PlatformWebOperationSchema>;

/** A place in the log. */
export const PlatformWebCursorSchema = z.object({
  createdAt: UtcDateTime,
  id: z.string().min(1).max(100),
});
export type PlatformWebCursor = z.infer<typeof PlatformWebCursorSchema>;

/**
 * Trimming comes before the length check, so "  " is refused rather than taken as no filter. To
 * leave a filter out, omit the field.
 */
const FilterId = z.string().trim().min(1).max(100).optional();

/**
 * An unknown key is refused: were it dropped, a misspelt filter would silently widen the list.
 * `from` and `to` are compared as moments, and equal ones pass; with only one of them given, there
 * is nothing to compare.
 */
export const PlatformWebRequestFilterSchema = z
  .strictObject({
    userId: FilterId,
    runId: FilterId,
    operation: PlatformWebOperationSchema.optional(),
    provider: WebProviderIdSchema.optional(),
    status: PlatformWebRequestStatusSchema.optional(),
    from: UtcDateTime.optional(),
    to: UtcDateTime.optional(),
    /** Where the page before ended. */
    before: PlatformWebCursorSchema.optional(),
  })
  .refine(
    ({ from, to }) => from === undefined || to === undefined || Date.parse(from) <= Date.parse(to),
    "开始时间不能晚于结束时间",
  )
  .default({});
export type PlatformWebRequestFilter = z.infer<typeof PlatformWebRequestFilterSchema>;

/**
 * `provider` is any text here, unlike in the filter, so an entry still parses if its provider
 * isn't in `WebProviderIdSchema`. A new status or error code must be added to its enum before
 * entries with it can parse.
 */
export const PlatformWebRequestSchema = z.object({
  id: z.string(),
  userId: z.string(),
  spaceId: z.string(),
  botId: z.string().nullable(),
  runId: z.string().nullable(),
  operation: PlatformWebOperationSchema,
  provider: z.string(),
  configurationVersion: z.number().nullable(),
  status: PlatformWebRequestStatusSchema,
  durationMs: z.number().nullable(),
  resultCount: z.number().nullable(),
  contentChars: z.number().nullable(),
  errorCode: WebRequestErrorCodeSchema.nullable(),
  httpStatus: z.number().nullable(),
  createdAt: UtcDateTime,
  finishedAt: UtcDateTime.nullable(),
});
export type PlatformWebRequest = z.infer<typeof PlatformWebRequestSchema>;

export const PlatformWebRequestPageSchema = z.object({
  items: z.array(PlatformWebRequestSchema),
  /** The `before` of the next page. */
  nextCursor: PlatformWebCursorSchema.nullable(),
});
export type PlatformWebRequestPage = z.infer<typeof PlatformWebRequestPageSchema>;

/** What was asked of the web; shown only to operators who may read it. */
export const PlatformWebRequestContentSchema = z.discriminatedUnion("operation", [
  z.strictObject({ operation: z.literal("search"), query: z.string().max(8192) }),
  z.strictObject({ operation: z.literal("fetch"), url: z.string().max(8192) }),
]);
export type PlatformWebRequestContent = z.infer<typeof PlatformWebRequestContentSchema>;
