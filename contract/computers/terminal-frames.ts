/** What a terminal sends: one byte for the type, four for the payload's length, the payload. */

export const TERMINAL_INPUT = 0;
export const TERMINAL_RESIZE = 1;

export function encodeTerminalFrame(type: number, payload: Uint8Array): Uint8Array<ArrayBuffer> {
  const frame = new Uint8Array(5 + payload.length);
  frame[0] = type;
  new DataView(frame.buffer).setUint32(1, payload.length);
  frame.set(payload, 5);
  return frame;
}

export function encodeTerminalInput(text: string): Uint8Array<ArrayBuffer> {
  return encodeTerminalFrame(TERMINAL_INPUT, new TextEncoder().encode(text));
}

export function encodeTerminalResize(columns: number, rows: number): Uint8Array<ArrayBuffer> {
  const payload = new DataView(new ArrayBuffer(4));
  payload.setUint16(0, terminalSize(columns));
  payload.setUint16(2, terminalSize(rows));
  return encodeTerminalFrame(TERMINAL_RESIZE, new Uint8Array(payload.buffer));
}

/** A window that isn't laid out yet has no size. */
function terminalSize(count: number): number {
  return Number.isNaN(count) ? 1 : Math.min(Math.max(Math.round(count), 1), 1000);
}
