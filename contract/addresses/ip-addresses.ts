/**
 * IP addresses as numbers, of 32 bits for IPv4 and of 128 for IPv6, so that lying in a range is one
 * comparison.
 */
export interface IpRange {
  network: bigint;
  hostBits: bigint;
}

export function isInRange(address: bigint, { network, hostBits }: IpRange): boolean {
  return address >> hostBits === network >> hostBits;
}

export function parseIpv4(text: string): bigint | undefined {
  const groups = /^(\d{1,3})\.(\d{1,3})\.(\d{1,3})\.(\d{1,3})$/.exec(text)?.slice(1);
  // Some readers take a leading zero for octal, so such a text names no certain address.
  if (!groups?.every((group) => Number(group) <= 255 && (group.length === 1 || group[0] !== "0"))) {
    return undefined;
  }
  return groups.reduce((address, group) => address * 256n + BigInt(group), 0n);
}

/** Takes lower-case text without brackets. */
export function parseIpv6(text: string): bigint | undefined {
  const [, literal, zone] = /^([^%]*)(%.*)?$/s.exec(text) ?? [];
  if (!literal?.includes(":") || (zone != null && !/^%[0-9a-z._~-]+$/.test(zone))) return undefined;
  const pieces = literal.split("::").map((piece) => (piece === "" ? [] : piece.split(":")));
  const [head = [], tail] = pieces;
  if (pieces.length > 2 || !expandDottedEnd(tail ?? head)) return undefined;

  const given = head.length + (tail?.length ?? 0);
  if (tail ? given > 7 : given !== 8) return undefined;
  const groups = [...head, ...Array<string>(8 - given).fill("0"), ...(tail ?? [])];
  if (!groups.every((group) => /^[0-9a-f]{1,4}$/.test(group))) return undefined;
  return groups.reduce((address, group) => (address << 16n) + BigInt(`0x${group}`), 0n);
}

/** Turns an IPv4 address at the end into two groups; false when what stands there is none. */
function expandDottedEnd(groups: string[]): boolean {
  const last = groups.at(-1);
  if (!last?.includes(".")) return true;
  const address = parseIpv4(last);
  if (address == null) return false;
  groups.splice(-1, 1, (address >> 16n).toString(16), (address & 0xffffn).toString(16));
  return true;
}

export function ipv4(text: string): bigint {
  const address = parseIpv4(text);
  if (address == null) throw new Error(`Invalid IPv4 constant ${text}`);
  return address;
}

export function ipv4Range(text: string): IpRange {
  const [network = "", prefix] = text.split("/");
  return { network: ipv4(network), hostBits: 32n - BigInt(prefix ?? 32) };
}

export function ipv6(text: string): bigint {
  const address = parseIpv6(text);
  if (address == null) throw new Error(`Invalid IPv6 constant ${text}`);
  return address;
}

export function ipv6Range(text: string): IpRange {
  const [network = "", prefix] = text.split("/");
  return { network: ipv6(network), hostBits: 128n - BigInt(prefix ?? 128) };
}

export const IPV4_MAPPED = ipv6Range("::ffff:0:0/96");
const ENDS_WITH_IPV4 = [IPV4_MAPPED, ipv6Range("::/96"), ipv6Range("64:ff9b::/96")];
const SIX_TO_FOUR = ipv6Range("2002::/16");

/** The IPv4 address that an IPv6 address stands for: mapped, compatible, NAT64 or 6to4. */
export function embeddedIpv4(address: bigint): bigint | undefined {
  if (ENDS_WITH_IPV4.some((range) => isInRange(address, range))) return address & 0xffffffffn;
  if (isInRange(address, SIX_TO_FOUR)) return (address >> 80n) & 0xffffffffn;
  return undefined;
}
