/*
 * Runs each host text of one table through ten judges at once and checks the exact set of those
 * that say yes, together with the IP version. A row therefore fails both when an expected judge
 * stays silent and when an unexpected one agrees. The empty string in the third column means that
 * no judge holds.
 */
import { expect, test } from "vitest";
import {
  ipVersion,
  isCloudMetadataAddress,
  isCloudMetadataHost,
  isInternalHostname,
  isLinkLocalAddress,
  isLocalhostOrLoopbackIp,
  isLoopbackAddress,
  isLoopbackHost,
  isNonPublicAddress,
  isPrivateNetworkAddress,
  isPrivateNetworkHost,
} from "./hosts.ts";

/**
 * The keys are the words used in the third column of the table, so renaming one means renaming it
 * there and in the two constants below.
 */
const judges = {
  loopbackAddress: isLoopbackAddress,
  loopbackIp: isLocalhostOrLoopbackIp,
  loopbackHost: isLoopbackHost,
  linkLocal: isLinkLocalAddress,
  metadataAddress: isCloudMetadataAddress,
  metadataHost: isCloudMetadataHost,
  nonPublic: isNonPublicAddress,
  privateAddress: isPrivateNetworkAddress,
  privateHost: isPrivateNetworkHost,
  internalName: isInternalHostname,
};

const loopback =
  "loopbackAddress loopbackIp loopbackHost nonPublic privateAddress privateHost" as const;
const metadata = "metadataAddress metadataHost nonPublic" as const;

test.each([
  ["127.0.0.1", 4, loopback],
  ["[::1]", 6, loopback],
  ["::1", 6, loopback],
  ["::ffff:127.0.0.1", 6, "loopbackAddress nonPublic"],
  ["localhost", 0, "loopbackIp loopbackHost nonPublic privateHost internalName"],
  ["LOCALHOST.", 0, "nonPublic internalName"],
  ["app.localhost", 0, "loopbackHost nonPublic privateHost internalName"],
  ["printer.local", 0, "nonPublic privateHost internalName"],
  ["db.internal", 0, "nonPublic internalName"],
  ["example.com", 0, "nonPublic"],

  ["8.8.8.8", 4, ""],
  ["172.32.0.1", 4, ""],
  ["172.31.255.255", 4, "nonPublic privateAddress privateHost"],
  ["198.19.0.1", 4, "nonPublic"],
  ["255.255.255.255", 4, "nonPublic"],
  ["127.000.0.1", 0, "nonPublic"],
  ["256.1.1.1", 0, "nonPublic"],

  ["2001:db8::1", 6, ""],
  ["2001:1ff::1", 6, "nonPublic"],
  ["::ffff:8.8.8.8", 6, ""],
  ["::ffff:10.0.0.1", 6, "nonPublic"],
  ["::", 6, "nonPublic"],
  ["ff02::1", 6, "nonPublic"],
  ["fec0::1", 6, "nonPublic"],
  ["fd12::1", 6, "nonPublic privateAddress privateHost"],
  ["fe80::1%ETH0", 6, "linkLocal nonPublic"],
  ["fe80::1%", 0, "nonPublic"],
  ["fe80::1%a b", 0, "nonPublic"],
  ["1:2:3:4:5:6:7::", 6, ""],
  ["1:2:3:4:5:6:7:8", 6, ""],
  ["1:2:3:4:5:6:7:8:9", 0, "nonPublic"],
  ["1:2:3:4::5:6:7:8", 0, "nonPublic"],
  ["1::2::3", 0, "nonPublic"],
  ["1.2.3.4::", 0, "nonPublic"],

  ["169.254.169.254", 4, `linkLocal ${metadata}`],
  ["100.100.100.200", 4, metadata],
  ["fd00:ec2::254", 6, metadata],
  ["::ffff:169.254.169.254", 6, `linkLocal ${metadata}`],
  ["64:ff9b::a9fe:a9fe", 6, `linkLocal ${metadata}`],
  ["2002:a9fe:a9fe::", 6, `linkLocal ${metadata}`],
  ["Metadata.Google.Internal.", 0, "metadataHost nonPublic internalName"],
])("%s", (host, version, kinds) => {
  const holding = Object.entries(judges).filter(([, judge]) => judge(host));
  expect(ipVersion(host)).toBe(version);
  // Splitting an empty string gives one empty word, which the filter drops so that it equals an
  // empty list of judges.
  expect(holding.map(([kind]) => kind).toSorted()).toEqual(
    kinds.split(" ").filter(Boolean).toSorted(),
  );
});
