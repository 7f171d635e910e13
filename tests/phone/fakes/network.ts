/*
 * Carries the app's requests over Node's own `fetch` and its sockets over `ws`, and reports back
 * in the events that the native modules would send. A request fills in the response it was created
 * with: `send` sets the reply, then `pump` moves the body into `kept` or, once streaming has
 * begun, out as events. The returned `state` can cut the connection at any time and lists the
 * addresses that have answered.
 */
import { WebSocket } from "ws";
import { fake } from "../device.ts";

interface NativeInit {
  method?: string;
  headers?: [string, string][];
  redirect?: RequestRedirect;
}

/** Expo's fetch and React Native's WebSocket. They reach this machine and nothing else. */
export const network = fake((device) => {
  const state = { isOffline: device.setup.isOffline, answered: new Array<string>() };
  // The host must be written as this number; `localhost` doesn't match.
  const canReach = (url: string) => !state.isOffline && new URL(url).hostname === "127.0.0.1";

  /** As in NativeResponse.kt, what arrives is kept until somebody reads it. */
  class NativeResponse extends device.SharedObject {
    kept: Uint8Array[] = [];
    isStreaming = false;
    ending?: "complete" | Error;
    /**
     * Settles when the body has ended, well or badly. `pump` records a failure in `ending` instead
     * of rejecting, and `take` throws it to whoever reads.
     */
    whole: Promise<void> = Promise.resolve();
    reply?: Response;

    get _rawHeaders() {
      return device.own([...(this.reply?.headers ?? [])]);
    }
    get status() {
      return this.reply?.status;
    }
    get statusText() {
      return this.reply?.statusText;
    }
    get url() {
      return this.reply?.url;
    }
    get redirected() {
      return this.reply?.redirected;
    }

    async pump(body: AsyncIterable<Uint8Array> | Iterable<Uint8Array>) {
      try {
        for await (const bytes of body) {
          if (this.isStreaming) this.emit("didReceiveResponseData", bytes);
          else this.kept.push(bytes);
        }
        this.ending = "complete";
        if (this.isStreaming) this.emit("didComplete");
      } catch {
        this.ending = new Error("java.io.IOException: unexpected end of stream");
        if (this.isStreaming) this.emit("didFailWithError", this.ending.message);
      }
      this.emit("readyForJSFinalization");
    }
    take() {
      if (this.ending instanceof Error) throw this.ending;
      // `splice` empties the list, so bytes are handed out once and a second read gets an empty
      // Buffer.
      return Buffer.concat(this.kept.splice(0));
    }
    startStreaming() {
      const start = () => {
        // A body that has already ended is returned in one piece, with no events. Otherwise what
        // has piled up goes out first: with 3 and 5 bytes kept, one event brings 8, and later
        // chunks follow singly. No chunk can slip in between, as nothing here waits.
        if (this.ending !== undefined) return this.take();
        this.isStreaming = true;
        this.emit("didReceiveResponseData", this.take());
        return null;
      };
      return device.own(device.soon().then(start));
    }
    cancelStreaming() {
      this.isStreaming = false;
    }
    text() {
      return device.own(this.whole.then(() => this.take().toString()));
    }
    arrayBuffer() {
      // A Buffer may be a window on a larger pool, whose `buffer` would bring other bytes along.
      // The copy has exactly the body's.
      return device.own(this.whole.then(() => Uint8Array.from(this.take()).buffer));
    }
  }

  class NativeRequest extends device.SharedObject {
    response: NativeResponse;
    cancelled = new AbortController();
    constructor(response: NativeResponse) {
      super();
      this.response = response;
    }
    async send(url: string, { method, headers, redirect }: NativeInit, body: Uint8Array | null) {
      // Ends the request when the app cancels it or when the device is killed, whichever comes
      // first.
      const signal = AbortSignal.any([this.cancelled.signal, device.killed]);
      const init = { method, headers, redirect, signal, body: body && Buffer.from(body) };
      const internet = state.isOffline ? undefined : device.setup.internet;
      // Other addresses go to `setup.internet`, if there is one and the phone is online. Without
      // it the call yields undefined, which ends in the same error as a failed fetch.
      const reply = await (canReach(url) ? fetch : internet)?.(url, init).catch(() => null);
      await device.soon();
      if (!reply) throw new Error("java.net.ConnectException: Failed to connect");
      state.answered.push(url);
      this.response.reply = reply;
      // Not awaited, so `start` resolves while the body is still arriving. The reply is set
      // before, since status and headers are read from it.
      this.response.whole = this.response.pump(reply.body ?? []);
    }
    start(url: string, init: NativeInit, body: Uint8Array | null) {
      return device.own(this.send(url, init, body));
    }
    cancel() {
      this.cancelled.abort();
    }
  }

  device.expoModule("ExpoFetchModule", { NativeRequest, NativeResponse });

  const sockets = new Map<number, WebSocket>();
  // Without this, connections would stay open after the app is gone.
  device.killed.addEventListener("abort", () => sockets.forEach((socket) => socket.terminate()));
  device.nativeModule("WebSocketModule", {
    connect(
      url: string,
      protocols: string[] | null,
      { headers }: { headers?: Record<string, string> },
      id: number,
    ) {
      const tell = (name: string, event: object) => device.emit(name, { id, ...event });
      if (!canReach(url)) {
        // Delayed, so that the failure arrives after `connect` has returned.
        setTimeout(tell, 0, "websocketFailed", { message: "Failed to connect" });
        return;
      }
      // WebSocketModule.kt names the server itself as the origin.
      const origin = new URL(url.replace(/^ws/, "http")).origin;
      const socket = new WebSocket(url, [...(protocols ?? [])], {
        headers: { origin, ...headers },
      });
      sockets.set(id, socket);
      socket.on("open", () => tell("websocketOpen", { protocol: socket.protocol }));
      socket.on("message", (data: Buffer, isBinary) =>
        tell("websocketMessage", {
          type: isBinary ? "binary" : "text",
          data: data.toString(isBinary ? "base64" : "utf8"),
        }),
      );
      socket.on("error", () => {}); // "close" follows, with 1006
      socket.on("close", (code, reason) => {
        // 1006 means that the connection broke without a closing handshake, so the app hears of a
        // failure and not of a close.
        if (code === 1006) tell("websocketFailed", { message: "unexpected end of stream" });
        else tell("websocketClosed", { code, reason: reason.toString() });
      });
    },
    send: (text: string, id: number) => sockets.get(id)?.send(text),
    sendBinary: (base64: string, id: number) =>
      sockets.get(id)?.send(Buffer.from(base64, "base64")),
    close: (code: number, reason: string, id: number) => sockets.get(id)?.close(code, reason),
  });

  return state;
});
