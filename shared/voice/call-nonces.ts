import { newClientId } from "../composer/client-id.ts";

/** The client nonce of a message says which call it belongs to. */
export const CALL_CLIENT_NONCE_PREFIX = "call:";

type Nonce = string | null | undefined;

function callNonce(callId: string, ending: string): string {
  if (callId.includes(":")) throw new Error(`callId must not contain ":": ${callId}`);
  return `${CALL_CLIENT_NONCE_PREFIX}${callId}:${ending}`;
}

function numberedNonce(callId: string, kind: string, turn: number): string {
  if (callId.includes(":") || !Number.isSafeInteger(turn) || turn < 1) {
    throw new Error("Invalid call turn");
  }
  return callNonce(callId, `${kind}${turn}`);
}

export const callClientNonce = (callId: string) => callNonce(callId, newClientId());
export const callRequestClientNonce = (callId: string) => callNonce(callId, "request");
export const callTurnClientNonce = (callId: string, turn: number) =>
  numberedNonce(callId, "turn:", turn);
export const callSystemTurnClientNonce = (callId: string, turn: number) =>
  numberedNonce(callId, "sys-", turn);

export const isCallClientNonce = (nonce: Nonce): boolean =>
  nonce?.startsWith(CALL_CLIENT_NONCE_PREFIX) ?? false;

export function callTurnFromClientNonce(nonce: Nonce) {
  const [, callId, turn] = /^call:([^:]+):turn:([1-9]\d*)$/.exec(nonce ?? "") ?? [];
  const sentenceId = Number(turn);
  return callId && Number.isSafeInteger(sentenceId) ? { callId, sentenceId } : undefined;
}

export const callIdFromClientNonce = (nonce: Nonce): string | undefined =>
  callTurnFromClientNonce(nonce)?.callId ?? /^call:([^]+):[^:]*$/.exec(nonce ?? "")?.[1];
