/*
 * Runs the catalogue lookups, the choice lists, the thinking level clamp and the pick of a serving
 * connection on small fixtures. Most cases share one catalogue, whose entries are built to
 * collide, to be ambiguous or to be left out. The choice tests chain the real functions, so the
 * output of one builds the input of the next, from connections through keys to headed sections.
 */
import { expect, test } from "vitest";
import type { ThinkingLevel } from "#contract/bots/bot.ts";
import type { ModelCatalogEntry } from "#contract/models/catalog.ts";
import type { ModelCredential } from "#contract/models/connections.ts";
import {
  pickCatalogModelId,
  popularModelProvidersFirst,
  resolveSelectableModelId,
} from "./catalog.ts";
import {
  chatModelChoices,
  connectedModelChoices,
  groupModelChoices,
  parseModelOptionKey,
} from "./choices.ts";
import { credentialForModel } from "./credential-for-model.ts";
import { clampCatalogThinkingLevel } from "./thinking-levels.ts";

const entry = (provider: string, id: string, label: string, more?: Partial<ModelCatalogEntry>) => ({
  provider,
  id,
  label,
  billing: "",
  ...more,
});

const connection = (id: string, provider: string, more?: Partial<ModelCredential>) => ({
  id,
  provider,
  label: id,
  hasKey: true,
  isDefault: false,
  ...more,
});

/**
 * "z-1" and "z.1" both normalise to "z1", and "通义" normalises to nothing. The placeholder must
 * never turn up as a choice, while "h" is offered without any connection because it is managed.
 */
const catalog = [
  entry("azure", "x-2.1", "Model X", { providerName: "Azure" }),
  entry("azure", "y", "通义", { providerName: "Azure", recommended: true }),
  entry("azure", "z-1", "Z one"),
  entry("azure", "z.1", "Z the other"),
  entry("house", "h", "Vendor: Small", { managed: true }),
  entry("house", "any", "Any", { managed: true, placeholder: true }),
];

// " X 21 " becomes "x21", which is the id "x-2.1" normalised, and "model-x" matches by label. "Z1"
// fits two ids, so neither is chosen. The DeepSeek alias needs no catalogue entry.
test.each([
  ["azure-openai-responses", " X 21 ", "x-2.1"],
  ["azure", "model-x", "x-2.1"],
  ["azure", "Z1", "Z1"],
  ["azure", "模型", "模型"],
  ["deepseek", "DeepSeek V4 Pro", "deepseek-v4-pro"],
])("%s: the typed %s is %s", (provider, typed, id) => {
  expect(resolveSelectableModelId(catalog, provider, typed)).toBe(id);
});

// "vendor/z-1" isn't an id, so its last segment is tried. "gone" falls back to the recommended
// "y"; "house" recommends nothing and gives its first entry.
test.each([
  ["azure", "vendor/z-1", "z-1"],
  ["azure", "gone", "y"],
  ["house", null, "h"],
  ["nobody", "y", ""],
])("%s: wanting %s picks %s", (provider, wanted, id) => {
  expect(pickCatalogModelId(catalog, provider, wanted)).toBe(id);
});

// A missing level moves up first, so "high" becomes "max" and not "low"; it moves down only if
// nothing higher exists. Unknown levels change nothing, and "off" alone counts as no choice.
test.each<[ThinkingLevel, ThinkingLevel[] | undefined, ThinkingLevel | null]>([
  ["high", ["off", "low", "max"], "max"],
  ["max", ["low", "medium"], "medium"],
  ["high", undefined, "high"],
  ["high", ["off"], null],
  ["off", ["off"], null],
])("%s among %j is %s", (level, supported, clamped) => {
  expect(clampCatalogThinkingLevel(level, supported)).toBe(clamped);
});

test("a key splits at its first separator", () => {
  expect(parseModelOptionKey("azure-openai-responses::a::b")).toEqual({
    provider: "azure",
    modelId: "a::b",
  });
  // An empty provider and a missing separator are both refused.
  expect(["::a", "a"].map(parseModelOptionKey)).toEqual([null, null]);
});

// Both providers share one canonical id, so the second connection's keys are duplicates and drop
// out. A listed model brings the provider's whole list, an unlisted one stands alone, and enabled
// ids replace both.
test.each<[Partial<ModelCredential>, string[]]>([
  [{ modelId: "Model X" }, ["x-2.1", "y", "z-1", "z.1"]],
  [{ modelId: "unlisted" }, ["unlisted"]],
  [{ modelId: "y", enabledModelIds: [" z-1 ", ""] }, ["z-1"]],
])("two connections with %j offer %j once, then the deployment's model", (saved, ids) => {
  const connections = ["azure", "azure-openai-responses"].map((id) => connection(id, id, saved));
  expect(connectedModelChoices(connections, catalog).map(({ key }) => key)).toEqual([
    ...ids.map((id) => `azure::${id}`),
    "house::h",
  ]);
});

// The reversed input shows that the section without a heading leads because it is created first,
// not because its choices come first. "OLD" finds the saved model through its provider, as its
// label is just "m".
test("a saved model that is gone stays visible beside the default, above the headings", () => {
  const choices = chatModelChoices(connectedModelChoices([], catalog), "old::m", "Default");
  const shown = (search: string) =>
    groupModelChoices(choices.toReversed(), search).map(({ heading, data }) => [
      heading,
      data.map(({ title }) => title),
    ]);
  expect(shown("  ")).toEqual([
    [undefined, ["m", "Default"]],
    ["Vendor (house)", ["Small"]],
  ]);
  expect(shown("OLD")).toEqual([[undefined, ["m"]]]);
});

const serving = (list: ModelCredential[], model: string) =>
  credentialForModel(list, "openai-compatible", model)?.id;

test("a model is served by the preferred connection that has it", () => {
  const servers = [
    connection("plain", "openai-compatible", { modelId: "a", enabledModelIds: ["b"] }),
    connection("ranked", "openai-compatible", { modelId: "a", preferenceRank: 3 }),
  ];
  // Both have "a" and the ranked one wins; only "plain" has "b". Nobody lists "c", which falls to
  // the ranked connection and, without one, to none.
  expect(["a", "b", "c"].map((id) => serving(servers, id))).toEqual(["ranked", "plain", "ranked"]);
  expect(serving(servers.slice(0, 1), "c")).toBeUndefined();
  expect(credentialForModel([connection("k", "azure")], "azure", "y")).toBeUndefined();
});

// "z" and "a" share the last rank, so their order rests on the sort being stable.
test("popular providers come first, and the others keep their order", () => {
  const ids = ["z", "google", "a", "anthropic"];
  expect(popularModelProvidersFirst(ids, (id) => id)).toEqual(["anthropic", "google", "z", "a"]);
});
