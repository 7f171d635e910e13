import type { IncomingMessage, ServerResponse } from "node:http";

/** 10.0.2.2 is what an Android emulator calls the machine that it runs on. */
const ownHost = /^(localhost|127\.0\.0\.1|\[::1\]|10\.0\.2\.2)(:\d+)?$/i;

const isOwnPage = (origin: string) =>
  origin.startsWith("http://") && ownHost.test(origin.slice("http://".length));

/**
 * Any web page can make the browser post here. Its Origin header gives it away, or its Host header
 * if it has pointed its own name at this machine (DNS rebinding).
 */
export function isForeign({ headers: { host = "", origin } }: IncomingMessage) {
  if (!ownHost.test(host)) return true;
  return origin !== undefined && origin !== "tovela://" && !isOwnPage(origin);
}

/** CORS for a page that another server of this machine sent, such as `expo start --web`. */
export function allowOtherPorts(request: IncomingMessage, response: ServerResponse) {
  const { origin = "" } = request.headers;
  if (!isOwnPage(origin)) return;
  response.setHeader("access-control-allow-origin", origin);
  response.setHeader("access-control-allow-methods", "GET, POST");
  response.setHeader(
    "access-control-allow-headers",
    request.headers["access-control-request-headers"] ?? "",
  );
  response.setHeader("access-control-expose-headers", "set-auth-token, retry-after");
}
