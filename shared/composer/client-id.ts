let uuid = (): string => crypto.randomUUID();

/** For phones, which have no `crypto` and whose `Math.random` can repeat itself after a restart. */
export function installUuidSource(source: () => string): void {
  uuid = source;
}

/** A random name for something that the client makes. The server takes equal ones for a repetition. */
export function newClientId(): string {
  try {
    return uuid();
  } catch {
    return toUuid(randomBytes(16)); // a page that came without https
  }
}

function randomBytes(count: number): Uint8Array {
  const bytes = new Uint8Array(count);
  try {
    return crypto.getRandomValues(bytes);
  } catch {
    return bytes.map(() => Math.floor(Math.random() * 256));
  }
}

/** Version 4 of RFC 4122. */
function toUuid(bytes: Uint8Array): string {
  const marked = bytes.map((byte, index) => {
    if (index === 6) return (byte & 0x0f) | 0x40;
    return index === 8 ? (byte & 0x3f) | 0x80 : byte;
  });
  const hex = Array.from(marked, (byte) => byte.toString(16).padStart(2, "0")).join("");
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, "$1-$2-$3-$4-$5");
}
