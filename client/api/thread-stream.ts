import type { ProductEvent } from "#contract/messages/events.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { cancelResponseBody, releaseReader } from "#shared/net/bounded-response.ts";
import { anySignal } from "#shared/net/cancellation.ts";
import { isServerUnreachable, isUnreachableStatus } from "#shared/net/failures.ts";
import { displayIdentityEvent } from "#shared/text/display-identity.ts";
import type { ChatAddress } from "#shared/thread/thread-target.ts";
import { isSessionCurrent } from "../session/note-session.ts";
import { currentApiBase } from "../session/server.ts";
import { currentSessionGeneration } from "../session/session.ts";
import {
  beginMobileAvatarFeed,
  mobileLogoAvatarActivity,
  syncMobileAvatarSession,
} from "../thread/activity-feed.ts";
import { createFrameCutter, frameData } from "./event-frames.ts";
import { MAX_MOBILE_RPC_RESPONSE_BYTES } from "./exchange.ts";
import { httpError } from "./http-error.ts";
import { identityLabels } from "./identity-labels.ts";
import { isServerReachable, noteServerReachable } from "./reachability.ts";
import { type ApiRequestContext, captureApiRequestContext } from "./request-context.ts";

/** The server says something at least every 30 seconds. */
export const IDLE_TIMEOUT_MS = 45_000;

const SIGN_OF_LIFE_MS = 5000;

/**
 * Follows a thread live from what comes after `cursor` (-1 for all of it). Resolves when the stream
 * ends, falls silent or is aborted, and fails when none comes. Callers then go on from their own
 * cursor.
 */
export async function subscribeThread(
  target: ChatAddress,
  cursor: number,
  onEvent: (event: ProductEvent) => void,
  signal: AbortSignal,
  /** For a thread that may not be in the selected space. */
  spaceId?: string | null,
): Promise<void> {
  const context = await captureApiRequestContext(spaceId);
  const isCurrent = () => isSessionCurrent(context);
  syncMobileAvatarSession(currentApiBase(), currentSessionGeneration());
  const feed = beginMobileAvatarFeed(target, cursor);
  const leaveFeed = () => mobileLogoAvatarActivity.resetSource(feed.source);
  // A phone keeps the connection of a reader that was cancelled until more arrives, which on a silent
  // one is never.
  const connection = new AbortController();

  function deliver(frame: Uint8Array) {
    const event = eventIn(frame);
    if (!event) return;
    if (!isCurrent()) {
      leaveFeed();
      return;
    }
    const threadId = event.threadId || feed.threadId;
    if (threadId && event.seq > cursor) {
      mobileLogoAvatarActivity.apply(feed.source, {
        ...event,
        threadId,
        payload: event.payload ?? {},
      });
    }
    onEvent(displayIdentityEvent(event, identityLabels()));
  }

  try {
    const response = await request(context, { ...target, cursor }, signal, connection);
    if (isCurrent()) noteServerReachable(!isUnreachableStatus(response.status));
    if (!response.ok || !response.body) {
      cancelResponseBody(response);
      throw httpError(`rpc threads/subscribe failed (${response.status})`, response);
    }
    const cut = createFrameCutter(MAX_MOBILE_RPC_RESPONSE_BYTES, (frame) => {
      try {
        deliver(frame);
      } catch {
        // This frame is lost. The stream goes on, and the next refresh brings what it held.
      }
    });
    const noteSignOfLife = signOfLife();
    const take = (chunk: Uint8Array) => {
      if (isCurrent()) noteSignOfLife();
      cut(chunk);
    };
    await readUntilSilent(response.body, take, signal);
  } catch (error) {
    if (isCurrent() && !signal.aborted && isServerUnreachable(error)) noteServerReachable(false);
    throw error;
  } finally {
    connection.abort();
    leaveFeed();
  }
}

async function request(
  { apiBase, headers }: ApiRequestContext,
  input: object,
  signal: AbortSignal,
  connection: AbortController,
) {
  // A phone that has changed its network may ask over a connection that is dead.
  const silence = setTimeout(() => connection.abort(), IDLE_TIMEOUT_MS);
  try {
    return await fetch(`${apiBase}/rpc/threads/subscribe`, {
      method: "POST",
      headers: {
        "content-type": "application/json",
        accept: "text/event-stream",
        origin: "tovela://",
        ...headers,
      },
      body: JSON.stringify({ json: input }),
      credentials: "omit",
      signal: anySignal([signal, connection.signal]),
    });
  } finally {
    clearTimeout(silence);
  }
}

/**
 * A stream that speaks shows that the server is there, though another call had no answer in time:
 * what waits since then can go. Not at every word, since the server may turn all new calls down.
 */
function signOfLife() {
  let last = -Infinity;
  return () => {
    if (isServerReachable() || Date.now() - last < SIGN_OF_LIFE_MS) return;
    last = Date.now();
    noteServerReachable(true);
  };
}

async function readUntilSilent(
  body: ReadableStream<Uint8Array>,
  take: (chunk: Uint8Array) => void,
  signal: AbortSignal,
) {
  const reader = body.getReader();
  let isDone = false;
  try {
    while (!signal.aborted) {
      const chunk = await readOrGiveUp(reader, signal);
      isDone = chunk?.done ?? false;
      if (!chunk || chunk.done) return;
      take(chunk.value);
    }
  } catch (error) {
    if (!signal.aborted) throw error; // an abort also breaks the pending read
  } finally {
    if (!isDone) reader.cancel().catch(() => {});
    releaseReader(reader);
  }
}

/** Nothing when the time is up or the caller leaves. */
function readOrGiveUp(reader: ReadableStreamDefaultReader<Uint8Array>, signal: AbortSignal) {
  return new Promise<Awaited<ReturnType<typeof reader.read>> | undefined>((resolve, reject) => {
    const stopWaiting = () => {
      clearTimeout(timer);
      signal.removeEventListener("abort", giveUp);
    };
    const giveUp = () => {
      stopWaiting();
      resolve(undefined);
    };
    const timer = setTimeout(giveUp, IDLE_TIMEOUT_MS);
    signal.addEventListener("abort", giveUp);
    reader.read().finally(stopWaiting).then(resolve, reject);
  });
}

/** Heartbeats, the end mark and whatever can't be read are no events. */
function eventIn(frame: Uint8Array): ProductEvent | undefined {
  const data = frameData(frame);
  if (!data || data === "[DONE]") return undefined;
  const { json } = asRecord(JSON.parse(data));
  return isEvent(json) && json.type !== "heartbeat" ? json : undefined;
}

function isEvent(value: unknown): value is ProductEvent {
  return Boolean(asRecord(value)["type"]);
}
