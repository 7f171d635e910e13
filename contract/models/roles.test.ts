/*
 * Checks how models are chosen and named: backup lists and their keys, the names of connections,
 * the options offered from a catalog and a user's connections, and the addresses and keys of
 * compatible servers. Small builders make the choices, models and connections, so each test spells
 * out only what matters to it. Several expectations compare by identity, because returning the
 * very same object is part of the result.
 */
import { expect, test } from "vitest";
import {
  backupChoiceKey,
  connectedBackupOptions,
  modelRoleChoiceKey,
  moveBackupChoice,
  sameBackupChoices,
} from "./backups.ts";
import type { ModelCatalogEntry } from "./catalog.ts";
import {
  normalizeOpenAiCompatibleBaseUrl,
  openAiCompatibleConnectReady,
  savedCompatibleEndpointMatches,
  selectCompatibleModelCredential,
} from "./compatible-servers.ts";
import { connectionDisplayName, withConnectionName } from "./connection-names.ts";
import type { ModelCredential } from "./connections.ts";
import { MODEL_KEY_FORMAT_ERROR, assertHeaderSafeApiKey } from "./provider-ids.ts";
import { ModelBackupListSchema, ModelRoleSettingsSchema } from "./roles.ts";

/**
 * Without a connection the field is left out altogether rather than set to undefined.
 */
const choice = (provider: string, modelId: string, credentialId?: string) => ({
  provider,
  modelId,
  ...(credentialId && { credentialId }),
});

test("a list names each model once", () => {
  // The second entry equals the first once its spaces are trimmed. The first occurrence is
  // accepted, and each later one is reported at its own index, here 1 and 3.
  const repeated = [choice("x", "m"), choice(" x", "m "), choice("y", "m"), choice("x", "m")];
  expect(ModelBackupListSchema.safeParse(repeated).error?.issues).toMatchObject([
    { path: [1], message: "Backup models must be unique" },
    { path: [3], message: "Backup models must be unique" },
  ]);
  // The same model through two connections, and once with no connection named, makes three
  // different backups.
  const backups = [choice("x", "m", "1"), choice("x", "m", "2"), choice("x", "m")];
  expect(ModelRoleSettingsSchema.safeParse({ primary: null, backups }).success).toBe(true);
  // All eleven differ, so the refusal comes from the length alone.
  const eleven = Array.from({ length: 11 }, (_, at) => choice("x", `${at}`));
  expect(ModelBackupListSchema.safeParse(eleven).success).toBe(false);
});

test("both ids of one provider make the same choice", () => {
  // The alias is replaced by "azure" in both keys. The backup key leaves the connection out, while
  // the role key keeps a place for it, null when none is named.
  const alias = choice("azure-openai-responses", "m");
  expect(backupChoiceKey(alias)).toBe('["azure","m"]');
  expect(modelRoleChoiceKey(alias)).toBe('["azure","m",null]');
  // Differing connections don't matter to this comparison, but the number of entries does.
  expect(sameBackupChoices([alias], [choice("azure", "m", "1")])).toBe(true);
  expect(sameBackupChoices([alias], [alias, alias])).toBe(false);
});

test("moving a backup", () => {
  const list = ["a", "b", "c"];
  expect(moveBackupChoice(list, 1, -1)).toEqual(["b", "a", "c"]);
  // The two entries change places; the ones between don't shift, or the result would be b, c, a.
  expect(moveBackupChoice(list, 0, 2)).toEqual(["c", "b", "a"]);
  // A move past either end gives back the same array, not a copy.
  expect(moveBackupChoice(list, 2, 1)).toBe(list);
  expect(moveBackupChoice(list, 0, -1)).toBe(list);
});

// A label that is empty, repeats the provider or is on the ignored list adds nothing. One that
// already begins with the provider's name, in whatever case, stands alone.
test.each([
  ["acme", "", undefined, "Acme"],
  ["acme", " acme ", undefined, "Acme"],
  ["acme", "ACME work", undefined, "ACME work"],
  ["acme", "Work", undefined, "Acme (Work)"],
  ["acme", "API key", undefined, "Acme"],
  ["openai-compatible", "Work", "https://ollama.com/", "Ollama Cloud (Work)"],
  ["openai-compatible", "Work", "http://mine", "Acme (Work)"],
])("a connection of %s labelled %j", (provider, label, baseUrl, name) => {
  const connection = { provider, label, ...(baseUrl && { baseUrl }) };
  expect(connectionDisplayName(connection, "Acme", ["API key"])).toBe(name);
});

test("a model's name with its connection", () => {
  // The last pair of brackets is taken as the label, so "P (W) (X)" splits into "P (W)" and "X".
  const names = ["P", "P (W)", "P (W) (X)"].map((name) => withConnectionName("M", name));
  expect(names).toEqual(["M (P)", "M (P, W)", "M (P (W), X)"]);
});

/**
 * The upper-case label shows whether an option took its label from the catalog or fell back to the
 * bare id, as "y" does below.
 */
const model = (provider: string, id: string, more: Partial<ModelCatalogEntry> = {}) => ({
  provider,
  id,
  label: id.toUpperCase(),
  billing: "",
  ...more,
});
const connection = (provider: string, id: string, more: Partial<ModelCredential> = {}) => ({
  provider,
  id,
  label: id,
  hasKey: true,
  isDefault: false,
  ...more,
});

test("the models to choose from", () => {
  // "h" is managed and needs no connection, while "key-only" has none and drops out, as does the
  // placeholder. "b" is limited to connection "one", which is filed under the other id of the same
  // provider, so "two" offers only "a".
  const catalog = [
    model("azure", "a", { providerName: "Azure" }),
    model("house", "h", { managed: true }),
    model("house", "key-only"),
    model("azure-openai-responses", "b", { credentialIds: ["one"] }),
    model("azure", "none", { placeholder: true }),
    model("openai-compatible", "x", { providerName: "Server" }),
  ];
  // "x " repeats "x" once trimmed and " " is blank, so "own" yields just two options. "empty"
  // lists no models and yields none.
  const connections = [
    connection("openai-compatible", "own", { enabledModelIds: ["x", "x ", " ", "y"] }),
    connection("azure", "one"),
    connection("azure-openai-responses", "two"),
    connection("openai-compatible", "empty"),
  ];
  const options = connectedBackupOptions(catalog, connections);
  expect(
    options.map((option) => [
      option.modelId,
      option.label,
      option.credentialId,
      option.connectionName,
    ]),
  ).toEqual([
    ["a", "A", "one", "Azure (one)"],
    ["b", "B", "one", "azure-openai-responses (one)"],
    ["a", "A", "two", "Azure (two)"],
    ["h", "H", undefined, "house"],
    ["x", "X", "own", "Server (own)"],
    ["y", "y", "own", "openai-compatible (own)"],
  ]);
});

// The default port, trailing slashes, query and fragment all go. A version inside the path is
// enough, but only in lower case.
test.each([
  [" https://a.com ", "https://a.com/v1"],
  ["http://a.com:80/api//", "http://a.com/api/v1"],
  ["https://a.com/openai/v1beta/models?x=1#y", "https://a.com/openai/v1beta/models"],
  ["https://a.com/V1", "https://a.com/V1/v1"],
])("address %s", (text, expected) => {
  expect(normalizeOpenAiCompatibleBaseUrl(text)).toBe(expected);
  expect(savedCompatibleEndpointMatches(text, expected)).toBe(true);
});

test.each([
  ["ftp://a.com", "Base URL must use http or https"],
  ["https://me@a.com", "Base URL must not contain credentials"],
  ["a.com/v1", "Base URL must be an absolute HTTP(S) URL"],
])("refuses the address %s", (text, message) => {
  expect(() => normalizeOpenAiCompatibleBaseUrl(text)).toThrow(message);
  // A refused address matches nothing, not even the same text.
  expect(savedCompatibleEndpointMatches(text, text)).toBe(false);
});

test("an address full of slashes holds up nobody", () => {
  // The final "b" keeps the slashes from being trailing ones. A pattern that tried again from each
  // of them would need time that grows with the square of their number.
  const address = `https://a.example${"/".repeat(200_000)}b`;
  const start = performance.now();
  expect(normalizeOpenAiCompatibleBaseUrl(address)).toBe(`${address}/v1`);
  expect(performance.now() - start).toBeLessThan(2000);
});

test("only the hosted server needs a key", () => {
  // The address becomes the hosted one only after /v1 is added, so this also shows that the
  // comparison normalizes first.
  const form = { baseUrl: "https://ollama.com", modelId: "m" };
  expect(openAiCompatibleConnectReady(form)).toBe(false);
  expect(openAiCompatibleConnectReady({ ...form, apiKey: "stored" })).toBe(true);
  expect(openAiCompatibleConnectReady({ ...form, baseUrl: "http://mine" })).toBe(true);
  expect(openAiCompatibleConnectReady({ baseUrl: "http://mine", modelId: " " })).toBe(false);
});

test("which connection serves a model", () => {
  const listing = { enabledModelIds: ["m"] };
  // An empty list closes a connection to all but its default model; a missing list leaves it open.
  const closed = { defaultModel: "other", enabledModelIds: [] };
  const open = { defaultModel: "other" };
  expect(selectCompatibleModelCredential(closed, [closed, listing], "m")).toBe(listing);
  // An open candidate isn't picked, since only the preferred connection may serve a model that no
  // list names.
  expect(selectCompatibleModelCredential(closed, [closed, open], "m")).toBeUndefined();
  expect(selectCompatibleModelCredential(open, [closed], "m")).toBe(open);
  expect(selectCompatibleModelCredential(closed, [listing], "other")).toBe(closed);
});

test("a key that no header can carry", () => {
  // A missing or empty key passes, so whether a key is required must be checked elsewhere.
  for (const key of ["", "sk-1_a", undefined]) {
    expect(() => assertHeaderSafeApiKey(key)).not.toThrow();
  }
  // A space, a trailing line break and a letter outside ASCII each fail.
  for (const key of ["sk 1", "sk-1\n", "sk-é"]) {
    expect(() => assertHeaderSafeApiKey(key)).toThrow(MODEL_KEY_FORMAT_ERROR);
  }
});
