/*
 * Checks how addresses in messages are treated from end to end: which ones are accepted, which ask
 * before they open, how their labels read and where they begin and end in running text. The last
 * test sends the same text through the plain-text splitter and the Markdown parser, which have to
 * agree on the address.
 */
import { expect, test } from "vitest";
import { parseFinished } from "../parse/parse.ts";
import { markdownLinkRequiresConfirmation, sanitizeMarkdownUrl } from "./addresses.ts";
import { linkLabel, markdownLinkDisplayParts } from "./link-labels.ts";
import { plainTextLinkParts } from "./plain-links.ts";

// Blanks around an address are dropped, but its capitals stay. Addresses without a scheme are
// refused along with unwanted schemes.
test.each([
  [" HTTPS://a.example/b ", "HTTPS://a.example/b"],
  ["tel:+4930", "tel:+4930"],
  ["javascript:alert(1)", undefined],
  ["java\nscript:alert(1)", undefined],
  ["ftp://a.example", undefined],
  ["//a.example/b", undefined],
  ["/settings", undefined],
  ["#top", undefined],
])("%j is accepted as %j", (address, accepted) => {
  expect(sanitizeMarkdownUrl(address)).toBe(accepted);
});

// Scheme and port count as well as the host. With one slash or none after `https:`, a URL parser
// takes the rest as a path if it has a base of the same scheme, but as a host if it has none; such
// addresses have to ask.
test.each([
  ["https://mine.example/x", false],
  ["https://mine.example:8443/x", true],
  ["http://mine.example/x", true],
  ["//other.example", true],
  ["https:other.example/x", true],
  ["https:/other.example/x", true],
  ["/x", false],
  ["mailto:a@b.example", false],
])("beside https://mine.example, opening %s asks first: %s", (address, asks) => {
  expect(markdownLinkRequiresConfirmation(address, "https://mine.example/app")).toBe(asks);
});

test("without a server of one's own, or with one that is no address, every site asks", () => {
  expect(markdownLinkRequiresConfirmation("https://a.example", null)).toBe(true);
  expect(markdownLinkRequiresConfirmation("https://a.example", "nonsense")).toBe(true);
});

/**
 * The host has 30 characters, so the cut labels below keep 41 before the ellipsis. In the emoji's
 * row the 41st would be half of a surrogate pair, so the whole emoji goes and 40 stay.
 */
const long = `https://${"h".repeat(22)}.example`;

test.each([
  ["https://www.a.example/", "https://www.a.example", "a.example"],
  ["a.example/caf%C3%A9?q=1", "https://a.example/caf%C3%A9?q=1", "a.example/café"],
  ["the hotel", "https://a.example", "the hotel"],
  ["mailto:a@b.example", "mailto:a@b.example", "mailto:a@b.example"],
  [`${long}/12345678901234`, `${long}/12345678901234`, `${long.slice(8)}/1234567890…`],
  [`${long}/123456789😀12`, `${long}/123456789😀12`, `${long.slice(8)}/123456789…`],
])("a link %j to %s reads as %j", (text, address, label) => {
  expect(linkLabel(text, address)).toBe(label);
});

test("an address full of slashes holds up nobody", () => {
  // The `b` at the end matters: a pattern for trailing slashes would fail there and try again from
  // each slash, which takes quadratic time.
  const address = `https://a.example${"/".repeat(200_000)}b`;
  const start = performance.now();
  expect(linkLabel(address, address)).toMatch(/^a\.example\/+…$/);
  expect(performance.now() - start).toBeLessThan(2000);
});

// The port belongs to the host, the login doesn't.
test("an address falls into its login, its host and the rest", () => {
  expect(markdownLinkDisplayParts("https://me:pw@a.example:81/b?c")).toEqual({
    before: "https://me:pw@",
    host: "a.example:81",
    after: "/b?c",
  });
});

test("only addresses written with a scheme become links", () => {
  const text =
    "See https://a.example/b, notes.md, a@b.example, ftp://c.example and mailto:a@b.example";
  expect(plainTextLinkParts(text)).toEqual([
    { type: "text", value: "See " },
    { type: "link", value: "https://a.example/b", href: "https://a.example/b" },
    { type: "text", value: ", notes.md, a@b.example, ftp://c.example and " },
    { type: "link", value: "mailto:a@b.example", href: "mailto:a@b.example" },
  ]);
  // Empty text still gives one part, not an empty list.
  expect(plainTextLinkParts("")).toEqual([{ type: "text", value: "" }]);
});

test.each([
  ["请访问https://a.example/b查看文档", "请访问", "查看文档"],
  ["(https://a.example/b(官网)", "(", "(官网)"],
  ["𠮷https://a.example/b𠮷", "𠮷", "𠮷"],
  ["https://a.example/b에서", "", "에서"],
  ["see `https://a.example/b`", "see `", "`"],
])("the address in %j ends where no blank does", (text, before, after) => {
  const written = plainTextLinkParts(text).map(({ value }) => value);
  // An address at the very start has no text part before it, so the empty string of that row is
  // dropped.
  expect(written).toEqual([before, "https://a.example/b", after].filter(Boolean));
  // Backticks would turn the address into a code span in Markdown, where it is no link, so they
  // are taken out first.
  const [paragraph] = parseFinished(text.replaceAll("`", ""));
  const link = paragraph?.children.find(({ type }) => type === "link");
  expect(link?.address).toBe("https://a.example/b");
});
