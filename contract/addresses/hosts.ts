/*
 * Sorts hosts into loopback, link-local, cloud metadata, private, internal and non-public ones.
 * The address judges strip brackets and case, parse the text to a number in judgeIp, and hand it
 * to a test for its IP version; the name judges compare text and mostly fall back on an address
 * judge. Judges differ in how far they look into IPv6 addresses that carry an IPv4 one, so they
 * are not interchangeable. The constants are parsed when the module loads, and a malformed one
 * throws there.
 */
import {
  IPV4_MAPPED,
  embeddedIpv4,
  ipv4,
  ipv4Range,
  ipv6,
  ipv6Range,
  isInRange,
  parseIpv4,
  parseIpv6,
  type IpRange,
} from "./ip-addresses.ts";

/**
 * What kind of host a URL names, judged by its text alone: no name is looked up. A host is given as
 * `URL.hostname` has it, IPv6 in brackets.
 */

export const CLOUD_METADATA_IPV4_ADDRESSES = [
  "169.254.169.254",
  "169.254.170.2",
  "100.100.100.200",
].map(ipv4);
/**
 * Lies inside fc00::/7, so it would count as a private address if isPrivateNetworkAddress did not
 * exclude metadata first.
 */
export const CLOUD_METADATA_IPV6_ADDRESS = ipv6("fd00:ec2::254");
/**
 * Compared with the output of normalizeHost, so entries must be lower-case and without a trailing
 * dot.
 */
export const CLOUD_METADATA_HOST_NAMES = ["metadata.google.internal", "metadata.goog"];

export const NON_PUBLIC_IPV4_RANGES = [
  "0.0.0.0/8", // this network
  "10.0.0.0/8", // private
  "100.64.0.0/10", // shared by a carrier's customers
  "127.0.0.0/8", // loopback
  "169.254.0.0/16", // link-local
  "172.16.0.0/12", // private
  "192.0.0.0/24", // protocol assignments
  "192.88.99.0/24", // 6to4 relays
  "192.168.0.0/16", // private
  "198.18.0.0/15", // benchmarks
  "224.0.0.0/4", // multicast
  "240.0.0.0/4", // reserved, broadcast
].map(ipv4Range);

/**
 * Narrower than the list above; link-local, for one, is non-public without being private.
 */
export const PRIVATE_IPV4_RANGES = [
  "10.0.0.0/8",
  "100.64.0.0/10",
  "127.0.0.0/8",
  "172.16.0.0/12",
  "192.168.0.0/16",
].map(ipv4Range);

const UNIQUE_LOCAL_IPV6 = ipv6Range("fc00::/7");
/**
 * fe80::/9 runs through feff and so includes fec0::1; 2001::/23 ends with 2001:1ff, which leaves
 * 2001:db8::1 out.
 */
const NON_PUBLIC_IPV6_RANGES = [
  ipv6Range("::/127"), // unspecified, loopback
  ipv6Range("ff00::/8"), // multicast
  ipv6Range("fe80::/9"), // link-local and the former site-local
  UNIQUE_LOCAL_IPV6,
  ipv6Range("64:ff9b:1::/48"), // local translation
  ipv6Range("100::/64"), // discarded
  ipv6Range("2001::/23"), // protocol assignments
];

const LOOPBACK_IPV4 = ipv4Range("127.0.0.0/8");
const LOOPBACK_IPV6 = 1n;
const LINK_LOCAL_IPV4 = ipv4Range("169.254.0.0/16");
const LINK_LOCAL_IPV6 = ipv6Range("fe80::/10");

const isInAny = (address: bigint, ranges: IpRange[]) =>
  ranges.some((range) => isInRange(address, range));

/**
 * Lower case is needed because parseIpv6 accepts only that.
 */
const withoutBrackets = (host: string) => host.toLowerCase().replace(/^\[/, "").replace(/\]$/, "");

/** Tells by the matching test, or gives `otherwise` for a host that is no IP address. */
function judgeIp(
  host: string,
  isIpv4: (address: bigint) => boolean,
  isIpv6: (address: bigint) => boolean,
  otherwise = false,
): boolean {
  const text = withoutBrackets(host);
  const v4 = parseIpv4(text);
  if (v4 != null) return isIpv4(v4);
  const v6 = parseIpv6(text);
  return v6 == null ? otherwise : isIpv6(v6);
}

/**
 * Also drops one trailing dot, so that "Metadata.Google.Internal." matches its entry in the list
 * of names.
 */
export function normalizeHost(host: string): string {
  return withoutBrackets(host).replace(/\.$/, "");
}

export function ipVersion(host: string): 0 | 4 | 6 {
  const text = withoutBrackets(host);
  if (parseIpv4(text) != null) return 4;
  return parseIpv6(text) == null ? 0 : 6;
}

const isLoopbackIpv4 = (address: bigint) => isInRange(address, LOOPBACK_IPV4);
const isLinkLocalIpv4 = (address: bigint) => isInRange(address, LINK_LOCAL_IPV4);
const isMetadataIpv4 = (address: bigint) => CLOUD_METADATA_IPV4_ADDRESSES.includes(address);
const isNonPublicIpv4 = (address: bigint) => isInAny(address, NON_PUBLIC_IPV4_RANGES);

export function isLoopbackAddress(host: string): boolean {
  return judgeIp(host, isLoopbackIpv4, (address) =>
    isInRange(address, IPV4_MAPPED)
      ? isLoopbackIpv4(address & 0xffffffffn)
      : address === LOOPBACK_IPV6,
  );
}

export function isLinkLocalAddress(host: string): boolean {
  return judgeIp(host, isLinkLocalIpv4, (address) => {
    const embedded = embeddedIpv4(address);
    return embedded == null ? isInRange(address, LINK_LOCAL_IPV6) : isLinkLocalIpv4(embedded);
  });
}

export function isCloudMetadataAddress(host: string): boolean {
  return judgeIp(host, isMetadataIpv4, (address) => {
    // 64:ff9b::a9fe:a9fe and 2002:a9fe:a9fe:: both yield a9fe:a9fe, that is 169.254.169.254.
    const embedded = embeddedIpv4(address);
    return (
      address === CLOUD_METADATA_IPV6_ADDRESS || (embedded != null && isMetadataIpv4(embedded))
    );
  });
}

/** True for names as well: what a name leads to is never known to be public. */
export function isNonPublicAddress(host: string): boolean {
  const isNonPublicIpv6 = (address: bigint) => {
    const embedded = embeddedIpv4(address);
    return (
      isInAny(address, NON_PUBLIC_IPV6_RANGES) || (embedded != null && isNonPublicIpv4(embedded))
    );
  };
  return judgeIp(host, isNonPublicIpv4, isNonPublicIpv6, true);
}

export function isPrivateNetworkAddress(host: string): boolean {
  if (isCloudMetadataAddress(host)) return false;
  return judgeIp(
    host,
    (address) => isInAny(address, PRIVATE_IPV4_RANGES),
    (address) => address === LOOPBACK_IPV6 || isInRange(address, UNIQUE_LOCAL_IPV6),
  );
}

export function isLocalhostOrLoopbackIp(host: string): boolean {
  if (withoutBrackets(host) === "localhost") return true;
  return judgeIp(host, isLoopbackIpv4, (address) => address === LOOPBACK_IPV6);
}

export function isLoopbackHost(host: string): boolean {
  return isLocalhostOrLoopbackIp(host) || withoutBrackets(host).endsWith(".localhost");
}

export function isPrivateNetworkHost(host: string): boolean {
  return (
    isLoopbackHost(host) ||
    withoutBrackets(host).endsWith(".local") ||
    isPrivateNetworkAddress(host)
  );
}

export function isInternalHostname(host: string): boolean {
  const name = normalizeHost(host);
  // A bare "internal" or "local" does not match, because the pattern wants a dot before the
  // ending.
  return name === "localhost" || /\.(?:localhost|local|internal)$/.test(name);
}

export function isCloudMetadataHost(host: string): boolean {
  const name = normalizeHost(host);
  return CLOUD_METADATA_HOST_NAMES.includes(name) || isCloudMetadataAddress(name);
}
