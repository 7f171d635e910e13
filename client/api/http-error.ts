import { CLIENT_UPDATE_REQUIRED_STATUS } from "#contract/account/client-build.ts";
import { parseRetryAfter } from "#shared/net/failures.ts";
import { noteUpdateRequired } from "./client-build.ts";

interface Details {
  status: number;
  code?: string | undefined;
  retryAfterMs?: number | undefined;
}

/** The server answered, but not with what was asked for. */
export class HttpError extends Error {
  readonly #details: Details;
  /** What the server says about the failure besides its message. */
  data?: unknown;

  constructor(message: string, details: Details) {
    super(message);
    this.#details = details;
  }

  get status(): number {
    return this.#details.status;
  }

  get code(): string | undefined {
    return this.#details.code;
  }

  /** How long the server asks to be left alone. */
  get retryAfterMs(): number | undefined {
    return this.#details.retryAfterMs;
  }
}

export function httpError(message: string, response: Response, code?: string): HttpError {
  const { status, headers } = response;
  if (status === CLIENT_UPDATE_REQUIRED_STATUS) noteUpdateRequired();
  return new HttpError(message, {
    status,
    code,
    retryAfterMs: parseRetryAfter(headers.get("retry-after")),
  });
}
