/*
 * Tests which paths may become navigation links, how the server setting is read and reported when
 * it is wrong, and which sandbox tokens a page's frame gets.
 */
import { expect, test } from "vitest";
import { NavLinkSchema, navLinkSandbox, parseNavLinks } from "./nav-links.ts";

const link = { id: "docs", label: " Docs ", path: "/docs" };

// Paths are judged as a URL parser resolves them: "/x/%2e%2e/api" becomes "/api" and is refused.
// Reserved names match whole segments and by case, so "/apiary" and "/API" pass.
test.each([
  ["/docs?tab=1#top", true],
  ["/apiary", true],
  ["/API", true],
  ["/api", false],
  ["/api/x", false],
  ["/x/../api", false],
  ["/x/%2e%2e/api", false],
  ["//host/x", false],
  ["/\\host/x", false],
  ["/a b", false],
  ["docs", false],
  ["https://host/x", false],
])("path %s is a page of this server: %s", (path, valid) => {
  expect(NavLinkSchema.safeParse({ ...link, path }).success).toBe(valid);
});

test("the server setting", () => {
  expect(parseNavLinks(" ")).toEqual([]);
  const [parsed] = parseNavLinks(JSON.stringify([link]));
  expect(parsed).toEqual({ id: "docs", label: "Docs", path: "/docs", trusted: false });
});

// Problems of the whole list, such as a repeated id, have an empty path and read "value"; those of
// one link start with its index, as in "0.id".
test.each([
  ["[", /^TOVELA_NAV_LINKS must be a JSON array$/],
  ["{}", /^Invalid TOVELA_NAV_LINKS: value: /],
  [JSON.stringify([link, link]), /^Invalid TOVELA_NAV_LINKS: value: /],
  [JSON.stringify([link, { ...link, id: "b", extra: 1 }]), /^Invalid TOVELA_NAV_LINKS: 1: /],
  [JSON.stringify([{ ...link, path: "x", id: "B" }]), /: 0\.id: .*; 0\.path: /],
])("refused setting %s", (text, message) => {
  expect(() => parseNavLinks(text)).toThrow(message);
});

test("only a trusted page acts for this server", () => {
  expect(navLinkSandbox({})).not.toContain("allow-same-origin");
  expect(navLinkSandbox({ trusted: true })).toContain("allow-same-origin");
});
