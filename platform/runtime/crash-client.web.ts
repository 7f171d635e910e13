import {
  BrowserClient,
  defaultStackParser,
  globalHandlersIntegration,
  linkedErrorsIntegration,
} from "@sentry/browser";
import {
  captureException,
  createTransport,
  dedupeIntegration,
  eventFiltersIntegration,
  getCurrentScope,
} from "@sentry/core/browser";
import type { CrashClient } from "./crash-client.ts";

export type * from "./crash-client.ts";

// metro.config.ts leaves out of the library what is not imported here.

type Sender = ConstructorParameters<typeof BrowserClient>[0]["transport"];

const send: Sender = (options) =>
  createTransport(options, async (request) => {
    const body = typeof request.body === "string" ? request.body : decode(request.body);
    const keepalive = body.length < 20_000; // so that it also leaves while the page closes
    const { status, headers } = await fetch(options.url, { method: "POST", body, keepalive });
    return {
      statusCode: status,
      headers: {
        "x-sentry-rate-limits": headers.get("x-sentry-rate-limits"),
        "retry-after": headers.get("retry-after"),
      },
    };
  });

const decode = (bytes: Uint8Array) => new TextDecoder().decode(bytes);

let client: BrowserClient | undefined;

export const crashClient: CrashClient = {
  platform: "web",
  start({ address, environment, filter }) {
    client = new BrowserClient({
      dsn: address,
      ...(environment && { environment }),
      beforeSend: (event, hint) => filter(event, hint.originalException),
      // Nothing that collects what the person did or what device they have.
      integrations: [
        eventFiltersIntegration(),
        globalHandlersIntegration(),
        linkedErrorsIntegration(),
        dedupeIntegration(),
      ],
      stackParser: defaultStackParser,
      transport: send,
      sendDefaultPii: false,
      sendClientReports: false,
      maxBreadcrumbs: 0,
    });
    getCurrentScope().setClient(client);
    client.init();
  },
  capture(error, { tags, fatalBy, release, dist }) {
    captureException(error, {
      ...(fatalBy && { mechanism: { type: fatalBy, handled: false } }),
      captureContext(scope) {
        scope.setTags(tags);
        if (fatalBy) scope.setLevel("fatal");
        return scope.addEventProcessor((event) => ({
          ...event,
          ...(release && { release }),
          ...(dist && { dist }),
        }));
      },
    });
  },
  setTags: (tags) => void getCurrentScope().setTags(tags),
  setUser: (id) => void getCurrentScope().setUser(id === null ? null : { id, ip_address: null }),
  flush: async () => (await client?.flush()) ?? true,
  async close() {
    await client?.close();
  },
};
