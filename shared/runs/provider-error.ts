import { isRecord, type JsonObject } from "#contract/record.ts";
import { parseJsonObject } from "../text/json-object.ts";

/** What can be read out of the text with which a model provider refused a request. */
export interface ProviderError {
  /** One of the texts for the provider, each the key of its translation. */
  provider: string;
  status: number | undefined;
  message: string;
  /** Everything that says something about the cause, to search in. */
  haystack: string;
  metadata: JsonObject;
  param: unknown;
  code: unknown;
}

const prefix = /^(?:([^\n():]{1,60}) API error \((\d{3})\):\s*|(\d{3})(?:\s*:\s*|\s+))/;

function filledRecord(value: unknown): JsonObject | undefined {
  return isRecord(value) && Object.keys(value).length > 0 ? value : undefined;
}

/** Gateways wrap the provider's own error into the message of theirs. */
function innermostError(envelope: JsonObject): JsonObject {
  const error = filledRecord(envelope.error) ?? envelope;
  const wrapped = typeof error.message === "string" ? parseJsonObject(error.message) : undefined;
  return filledRecord(wrapped?.error) ?? error;
}

function plainText(value: unknown): string {
  return typeof value === "string" || typeof value === "number" ? String(value) : "";
}

function httpStatus(values: readonly unknown[]): number | undefined {
  return values
    .map((value) => Number(plainText(value)))
    .find((status) => Number.isInteger(status) && status >= 100 && status <= 599);
}

function providerIn(text: string): string {
  if (/\bopenrouter\b|openrouter_/i.test(text)) return "Your OpenRouter";
  if (/\bopenai\b|openai_/i.test(text)) return "Your OpenAI";
  return /\banthropic\b|anthropic_/i.test(text) ? "Your Anthropic" : "Your model provider";
}

export function readProviderError(text: string): ProviderError {
  const [start = "", label = "", ...statuses] = prefix.exec(text) ?? [];
  const body = text.slice(start.length);
  const envelope = parseJsonObject(body) ?? {};
  const error = innermostError(envelope);
  const message = typeof error.message === "string" ? error.message : body;
  const metadata = [error.metadata, envelope.metadata].find(isRecord) ?? {};
  const { type, code, status, param, httpCode } = error;
  const haystack = [
    message,
    JSON.stringify(metadata),
    JSON.stringify(error.details) ?? "",
    ...[type, code, status, param].map(plainText),
  ].join(" ");
  const found = httpStatus([...statuses, envelope.status, envelope.code, code, httpCode]);
  return {
    provider: providerIn(`${label} ${haystack}`),
    status: found ?? (/^AccessDeniedException\b/.test(text) ? 403 : undefined),
    message,
    haystack,
    metadata,
    param,
    code,
  };
}
