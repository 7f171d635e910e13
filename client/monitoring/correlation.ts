import { newClientId } from "#shared/composer/client-id.ts";

/** The tags by which an error report can be tied to what it was about. */
export const CORRELATION_TAG_KEYS = [
  "request.id",
  "trace.id",
  "job.id",
  "run.id",
  "space.id",
  "thread.id",
  "bot.id",
  "computer.id",
  "routine.id",
  "skill.id",
  "connector.id",
] as const;
export type CorrelationTags = Partial<Record<(typeof CORRELATION_TAG_KEYS)[number], string>>;

const REQUEST_ID = /^[\w-]{1,128}$/;
const TRACE_PARENT = /^00-([0-9a-f]{32})-[0-9a-f]{16}-[0-9a-f]{2}$/;

/** Name one request to the server, by its own id and as W3C Trace Context. */
export function clientCorrelationHeaders(newUuid: () => string = newClientId) {
  const newHex = () => newUuid().replaceAll("-", "");
  const traceId = newHex();
  const parentId = newHex().slice(0, 16);
  return { "x-request-id": newUuid(), traceparent: `00-${traceId}-${parentId}-01` };
}

export function responseCorrelation(headers: Headers): CorrelationTags {
  const requestId = headers.get("x-request-id") ?? "";
  const traceId = TRACE_PARENT.exec(headers.get("traceparent") ?? "")?.[1];
  return {
    ...(REQUEST_ID.test(requestId) && { "request.id": requestId }),
    ...(traceId && { "trace.id": traceId }),
  };
}
