import { CALL_FAREWELL_TIMEOUT_MS } from "#shared/voice/farewell.ts";

/** The goodbye of one call. Nobody has to answer it: the call ends by itself after a while. */
export function createCallFarewell(end: () => void) {
  let state: "heard" | "sent" | "server" | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function expectEnd(by: "heard" | "server") {
    state = by;
    clearTimeout(timer);
    timer = setTimeout(end, CALL_FAREWELL_TIMEOUT_MS);
  }

  return {
    /** Someone has said it: instead of listening on, the call ends. */
    isSaid: () => state !== undefined,
    /** The server has ended the call and takes no more of it. */
    isByServer: () => state === "server",
    /** The bot knows of it, whoever has said it. */
    isKnown: () => state === "server" || state === "sent",
    /** The person has said it. Once the server has, the call takes no more words. */
    hear: () => expectEnd("heard"),
    noteSent() {
      if (state === "heard") state = "sent";
    },
    takeFromServer: () => expectEnd("server"),
    /** The server may not be told, so that the call goes on. */
    takeBack() {
      clearTimeout(timer);
      state = undefined;
    },
    stopWaiting: () => clearTimeout(timer),
  };
}
