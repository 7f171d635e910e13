/*
 * Checks how plugins are filed, sorted, searched, matched to the apps of the catalogue and turned
 * into route parameters. The tests share two builders, `entry` and `app`, and call the functions
 * directly with small lists, so nothing is loaded and no state passes between them.
 */
import { expect, test } from "vitest";
import type { PluginMarketplaceEntry } from "#contract/tools/plugins.ts";
import { browsablePlugins, managedAppFor } from "./browsable-plugins.ts";
import { installedPluginParts, pluginSkillCount } from "./installed-plugins.ts";
import { OTHER_PLUGINS, pluginCategories } from "./plugin-categories.ts";
import { comparePlugins, pluginCategory } from "./plugin-filing.ts";
import { gitImportParams, managedPluginParams, pluginSite, sourceHref } from "./plugin-params.ts";
import { filterPlugins, matchesWordPrefixes } from "./plugin-search.ts";

/**
 * By default a plugin with a connector, no skills and no details, so a test states just the fields
 * it depends on.
 */
const entry = (name: string, more?: Partial<PluginMarketplaceEntry>): PluginMarketplaceEntry => ({
  id: name,
  name,
  displayName: name,
  description: "",
  keywords: [],
  category: null,
  logo: null,
  homepage: null,
  domains: [],
  registry: "",
  source: "source",
  installedSource: "installed",
  hasConnector: true,
  skillCount: 0,
  ...more,
});

const app = (name: string, slug = name) => ({
  connectorId: "c",
  slug,
  name,
  logo: null,
  connected: false,
  noAuth: false,
});

const names = (entries: PluginMarketplaceEntry[]) => entries.map(({ name }) => name);

// "constructor", "__proto__" and "toString" are inherited by plain objects, so a table written as
// an object literal would find something for them.
test.each([
  ["quo", "finance", "productivity"],
  ["mine", "observability", "ops"],
  ["mine", "cooking", null],
  ["constructor", null, null],
  ["__proto__", "toString", null],
])("%s of the category %s is filed under %s", (name, category, filed) => {
  expect(pluginCategory({ name, category })).toBe(filed);
});

test("recommended plugins come first, then the more complete ones", () => {
  // "docusign" is complete but follows "stripe", since rank counts before completeness. The last
  // two have equal gaps, and `localeCompare` puts "a" before "B", where a comparison of character
  // codes wouldn't.
  const ordered = [
    entry("stripe"),
    entry("docusign", { logo: "l", description: "d" }),
    entry("z", { logo: "l", description: "d" }),
    entry("y", { logo: "l" }),
    entry("x", { description: "d" }),
    entry("a"),
    entry("B"),
  ];
  expect(ordered.toReversed().toSorted(comparePlugins)).toEqual(ordered);
});

// "googledr" matches the words joined together, and " - " contains no word at all, so it filters
// nothing out.
test.each([
  ["Google Drive", "drive goo", true],
  ["Google Drive", "googledr", true],
  ["Google Drive", " - ", true],
  ["Google Drive", "oogle", false],
  ["Яндекс Диск", "дис", true],
  ["Яндекс Диск", "почта", false],
])("%s is found by %j: %s", (text, query, isFound) => {
  expect(matchesWordPrefixes(text, query)).toBe(isFound);
});

test("a plugin is found by its category's label, and an unknown category has no section", () => {
  const all = [entry("a", { category: "code" }), entry("b"), entry("c", { category: "cooking" })];
  const find = (query: string, category: string | null) =>
    names(filterPlugins(all, query, category, (key) => (key === "code" ? "Entwickler" : key)));
  expect(find("entw", null)).toEqual(["a"]);
  expect(find("cook", null)).toEqual(["c"]);
  expect(find("", OTHER_PLUGINS)).toEqual(["b"]);
  expect(pluginCategories(all)).toEqual(["code"]);
});

test.each([
  ["Teams", "Microsoft Teams"],
  ["GitHub MCP", "github"],
  ["MCP", "mcp"],
  ["飞书", undefined],
])("the plugin %s belongs to the app %s", (name, found) => {
  // "github" and "Git Hub" share a key, and the earlier app wins. "MCP" keeps its key because the
  // suffix is only cut after another character. "飞书" has no key, so it doesn't match "钉钉", which
  // has none either.
  const apps = ["钉钉", "Microsoft Teams", "github", "Git Hub", "mcp"].map((each) => app(each));
  expect(managedAppFor(entry(name), apps)?.name).toBe(found);
});

test("each brand is offered once, and an app's plugin only through the app", () => {
  // "mail" has no skills, so "mail-mcp" is the first to be recorded for the app, and the later
  // "Mail" doesn't replace it. "notes-mcp" repeats the brand of "notes", and "recipes" has no
  // connector. The two names without a key can't count as duplicates of each other.
  const { plugins, pluginForApp } = browsablePlugins(
    [
      entry("mail"),
      entry("mail-mcp", { skillCount: 1 }),
      entry("Mail", { skillCount: 2 }),
      entry("notes"),
      entry("notes-mcp"),
      entry("recipes", { hasConnector: false }),
      entry("飞书"),
      entry("钉钉"),
    ],
    [app("Mail", "post"), app("微信")],
  );
  expect(names(plugins)).toEqual(["notes", "飞书", "钉钉"]);
  expect([...pluginForApp].map(([key, { name }]) => [key, name])).toEqual([["c:post", "mail-mcp"]]);
});

test("an install has both parts unless it lists valid ones", () => {
  expect(installedPluginParts({ parts: ["skills"] })).toEqual(["skills"]);
  expect(installedPluginParts({ parts: [] })).toEqual([]);
  // One unknown part makes the whole list invalid, so the default applies and not the valid
  // remainder.
  expect(installedPluginParts({ parts: ["skills", "hooks"] })).toEqual(["connector", "skills"]);
  expect(pluginSkillCount({ config: { skills: [{}] } })).toBe(0);
});

// A domain goes before the homepage, loses its path and always gets https. An empty domain falls
// through to the homepage.
test.each([
  [["http://a.example/docs"], "https://b.example", "https://a.example"],
  [[], "https://b.example/docs", "https://b.example"],
  [[""], "https://github.com/owner/plugin", null],
  [[], "no address", null],
])("the site of %j and %s is %s", (domains, homepage, site) => {
  expect(pluginSite({ domains, homepage })).toBe(site);
});

test("the plugin screen gets its parameters and its link to the source", () => {
  // The app's name replaces the plugin's, but its null logo leaves the plugin's "l" in place. The
  // empty description is left out altogether.
  expect(managedPluginParams(entry("mail", { logo: "l" }), app("Mail", "post"))).toEqual({
    source: "source",
    installedSource: "installed",
    name: "Mail",
    logo: "l",
    managedConnectorId: "c",
    managedSlug: "post",
  });
  const source = "https://a.example/owner/plugin";
  expect(gitImportParams(` ${source}/ `)).toEqual({
    source,
    installedSource: source,
    name: "plugin",
  });
  expect(sourceHref(source, "abc")).toBe(source);
  // Only the piece between the first and the second "#" is the folder, so "more" is dropped.
  // Without a revision the link uses HEAD.
  expect(sourceHref(`${source}#one/two#more`)).toBe(`${source}/tree/HEAD/one/two`);
});
