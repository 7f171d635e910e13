/*
 * Runs realtime calls over a WebSocket, from ticket to goodbye. A ticket is issued first, then the
 * connection is upgraded, and the client must send the ticket before anything else. After that,
 * incoming sound is only counted: enough chunks trigger the next scripted reply, and the client's
 * report that playback is done moves the script on. Tickets are shared by the streams of one
 * instance, while the turn and the chunk count belong to a single socket.
 */
import { randomBytes, randomUUID } from "node:crypto";
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { type WebSocket, WebSocketServer } from "ws";
import {
  VoiceStreamClientEventSchema,
  type VoiceStreamEvent,
} from "#contract/models/voice-stream.ts";
import { parseJsonObject } from "#shared/text/json-object.ts";
import { isForeign } from "../origins.ts";
import { pcmHumming } from "./humming.ts";

export const VOICE_STREAM_PATH = "/api/voice/stream";
/**
 * Limits the wait between issue and redemption; a stream that is already open isn't cut off by it.
 */
const TICKET_LIFE_MS = 60_000;

/** Whatever the caller says, the server claims to hear this. */
const script = [
  { heard: "Hello there.", reply: "Hello! This server can only hum." },
  { heard: "How is the weather today?", reply: "Sunny, as far as I can tell from in here." },
  { heard: "Okay, goodbye.", reply: "Goodbye!" },
];
/** How many chunks of sound make one turn of the caller. */
const CHUNKS_PER_TURN = 20;

export type VoiceStreams = ReturnType<typeof createVoiceStreams>;

/** The WebSocket of realtime calls. */
export function createVoiceStreams() {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 65_536 });
  const expiries = new Map<string, number>();

  function redeem(ticket: string) {
    const expiry = expiries.get(ticket) ?? 0;
    // Deleted before the time is compared, so a late try uses the ticket up too. An unknown ticket
    // has expiry 0 and fails.
    expiries.delete(ticket);
    return Date.now() < expiry;
  }

  return {
    /** Good for one stream. */
    newTicket() {
      const ticket = randomBytes(32).toString("hex");
      expiries.set(ticket, Date.now() + TICKET_LIFE_MS);
      return ticket;
    },
    upgrade(request: IncomingMessage, connection: Duplex, head: Buffer) {
      // The URL must match exactly, so a query string is refused as well. The client gets no HTTP
      // answer, just a closed connection.
      if (request.url !== VOICE_STREAM_PATH || isForeign(request)) connection.destroy();
      else sockets.handleUpgrade(request, connection, head, (socket) => converse(socket, redeem));
    },
    close() {
      // Doesn't wait for the closing handshake, so a silent client can't hold up a shutdown.
      for (const socket of sockets.clients) socket.terminate();
    },
  };
}

function converse(socket: WebSocket, redeem: (ticket: string) => boolean) {
  const send = (event: VoiceStreamEvent) => socket.send(JSON.stringify(event));
  let isAuthenticated = false;
  let turn = 0;
  let chunks = 0;

  function end(event: VoiceStreamEvent) {
    send(event);
    socket.close();
  }

  function respond({ heard, reply }: (typeof script)[number]) {
    const responseId = randomUUID();
    send({ type: "text", itemId: randomUUID(), role: "user", text: heard, final: true });
    send({
      type: "text",
      itemId: responseId,
      responseId,
      role: "assistant",
      text: reply,
      final: true,
    });
    // The notes go out at once, not at playing speed. "Goodbye!" gives three messages: one for its
    // word and two that are added to every text.
    for (const note of pcmHumming(reply)) {
      send({ type: "audio", responseId, audio: note.toString("base64") });
    }
    send({ type: "responseEnd", responseId });
  }

  // Without a listener, Node would throw the error, for instance when a message exceeds
  // maxPayload.
  socket.on("error", () => socket.terminate());
  socket.on("message", (frame: Buffer) => {
    const event = VoiceStreamClientEventSchema.safeParse(parseJsonObject(frame.toString())).data;
    // The ticket is redeemed last in this condition, so a stream that is already authenticated
    // doesn't use up another one.
    if (event?.type === "authenticate" && !isAuthenticated && redeem(event.ticket)) {
      isAuthenticated = true;
      send({ type: "ready", inputAcknowledgements: true });
    } else if (!event || !isAuthenticated) {
      // Also ends an authenticated stream when a message doesn't fit the schema.
      end({ type: "error", message: "The voice stream was refused." });
    } else if (event.type === "audio") {
      if (event.captureSeq !== undefined) send({ type: "inputAck", captureSeq: event.captureSeq });
      chunks += 1;
      const exchange = script[turn];
      // Equality makes the reply come once per turn: chunk 21 and later are acknowledged but start
      // nothing until the count is reset.
      if (exchange && chunks === CHUNKS_PER_TURN) respond(exchange);
    } else if (event.type === "playbackDone" && turn < script.length - 1) {
      turn += 1;
      chunks = 0;
    } else {
      // Reached by playbackDone in the last turn, when turn is 2, and by other valid messages,
      // such as a second authenticate.
      end({ type: "done" });
    }
  });
}
