/*
 * Tests how build ids are made, compared and read, both from the client header and from the server
 * setting, and then the decision to refuse a client. The cases centre on malformed text, which
 * gives null for a header but throws for the setting.
 */
import { expect, test } from "vitest";
import {
  buildIdAt,
  clientUpdateRequired,
  compareBuilds,
  isClientUpdateRequiredError,
  parseClientBuild,
  parseMinimumClientBuilds,
} from "./client-build.ts";

test("a build is named after its UTC time", () => {
  // The offset of -02:00 moves 23:30:05 to 01:30:05 UTC on the next day, and the milliseconds fall
  // off after 14 digits.
  expect(buildIdAt(new Date("2026-09-14T23:30:05.123-02:00"))).toBe("20260915013005");
  // The first text has 13 digits, so it is no build id and has no order.
  expect(compareBuilds("2026091408300", "20260914083000")).toBeNull();
});

test.each([
  [" mobile/20260914083000 ", { kind: "mobile", build: "20260914083000" }],
  ["mobile / 20260914083000", null],
  ["mobile/20260914083000/x", null],
  ["desktop/20260914083000", null],
  ["mobile/2026", null],
  [undefined, null],
])("client build %s", (text, parsed) => {
  expect(parseClientBuild(text)).toEqual(parsed);
});

test("minimum builds", () => {
  expect(parseMinimumClientBuilds(" , ")).toEqual({});
  const minimum = parseMinimumClientBuilds("web = 20260914083000 , mobile=20260101000000");
  expect(minimum).toEqual({ web: "20260914083000", mobile: "20260101000000" });
  for (const entry of ["ios=20260914083000", "web=2026", "web=20260914083000=1"]) {
    // The added " ," leaves an empty piece, which is skipped, so the message quotes the trimmed
    // entry alone.
    expect(() => parseMinimumClientBuilds(`${entry} ,`)).toThrow(
      `Invalid TOVELA_MIN_CLIENT_BUILD entry "${entry}": use web=YYYYMMDDHHMMSS or mobile=YYYYMMDDHHMMSS`,
    );
  }
});

test.each([
  ["web/20260914082959", true],
  ["web/20260914083000", false],
  ["mobile/20200101000000", false],
  ["web/old", false],
  [null, false],
])("%s is refused: %s", (header, refused) => {
  // Only web has a minimum here: an equal build passes, and a mobile build of any age has nothing
  // to be compared with.
  expect(clientUpdateRequired(header, { web: "20260914083000" })).toBe(refused);
});

test("the refusal is known by its code or its status", () => {
  expect(isClientUpdateRequiredError({ code: "OTHER", status: 426 })).toBe(true);
  expect(isClientUpdateRequiredError({ code: "CLIENT_UPDATE_REQUIRED" })).toBe(true);
  expect(isClientUpdateRequiredError({ status: 500 })).toBe(false);
  expect(isClientUpdateRequiredError(null)).toBe(false);
});
