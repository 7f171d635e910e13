/*
 * Builds connection forms as an untouched screen would hold them, changes single fields, and
 * checks the request or refusal that comes out. One helper plans for any provider, and two more
 * narrow it to a compatible server with an address filled in. The last test leaves requests aside
 * and checks when a saved key and saved models still apply to a typed address.
 */
import { expect, test } from "vitest";
import { OLLAMA_CLOUD_BASE_URL } from "#contract/models/compatible-servers.ts";
import type { ModelCredential } from "#contract/models/connections.ts";
import { modelConnectRequest } from "./connect-request.ts";
import {
  compatibleConnectionReady,
  connectionFormFields,
  type ModelConnectionForm,
  savedCompatibleModelIds,
} from "./connection-form.ts";

/**
 * Its model is the one that the helper below selects, so its level "high" counts as that model's
 * saved level.
 */
const saved: ModelCredential = {
  id: "c",
  provider: "acme",
  label: "",
  hasKey: true,
  isDefault: false,
  modelId: "m",
  thinkingLevel: "high",
};

function plan(provider: string, typed: Partial<ModelConnectionForm>, credential?: ModelCredential) {
  // The empty catalogue knows no thinking levels, so a saved level reaches the form unclamped.
  const fields = connectionFormFields({ catalog: [], provider, modelId: "m", credential });
  return modelConnectRequest({
    form: { ...fields, apiKey: "", modelId: "m", headerRows: null, ...typed },
    selected: { provider, id: "m" },
    credential,
    credentialId: credential?.id ?? null,
    makeDefault: { makeDefault: false, scope: "account" },
  });
}

const serverPlan = (typed: Partial<ModelConnectionForm>) =>
  plan("openai-compatible", { baseUrl: " http://box ", ...typed });

function serverInput(typed: Partial<ModelConnectionForm>) {
  const result = serverPlan(typed);
  return result.status === "ready" ? result.input : undefined;
}

test("a provider needs a key of 8 characters, unless only a saved connection's limit changes", () => {
  expect(plan("acme", {}).status).toBe("incomplete");
  // The key is measured after trimming: seven characters here, eight in the next case. A saved
  // connection doesn't excuse a short key.
  expect(plan("acme", { apiKey: " 1234567 " }, saved).status).toBe("incomplete");
  expect(plan("acme", { apiKey: " 12345678 " }, saved)).toMatchObject({
    savingLimitOnly: false,
    input: { apiKey: "12345678", thinkingLevel: "high" },
  });
  // The strict comparison also proves that neither a key nor a thinking level is in the input.
  expect(plan("acme", {}, saved)).toStrictEqual({
    status: "ready",
    savingLimitOnly: true,
    activeModelId: "m",
    input: {
      provider: "acme",
      label: "acme",
      credentialId: "c",
      makeDefault: false,
      scope: "account",
      modelId: "m",
      maxTokens: null,
    },
  });
});

test("the saved level of another model is not carried over", () => {
  // The level is sent as null and not left out, since the selected model differs from the saved
  // one.
  expect(plan("acme", {}, { ...saved, modelId: "other" })).toMatchObject({
    input: { thinkingLevel: null },
  });
});

// Rows with two bad fields fix the order of the checks: tokens, images, context. In the last row
// the image limit "0" is passed over because images are off.
test.each<[Partial<ModelConnectionForm>, string]>([
  [{ maxTokens: "", contextWindow: "" }, "maxTokens"],
  [{ maxTokens: "131073" }, "maxTokens"],
  [{ supportsImages: true, maxImagesPerPrompt: "0", contextWindow: "" }, "maxImagesPerPrompt"],
  [{ maxImagesPerPrompt: "0", contextWindow: "" }, "contextWindow"],
])("a server with %j is invalid in %s", (typed, field) => {
  expect(serverPlan(typed)).toEqual({ status: "invalid", field });
});

test("what is untouched is absent from a server's input, and what is emptied is cleared", () => {
  // "m" is the active model and so leaves the further ones. "low" becomes null because reasoning
  // is off.
  const untouched = serverInput({ enabledModelIds: ["m", "n"], thinkingLevel: "low" });
  expect(untouched).toMatchObject({ enabledModelIds: ["n"], thinkingLevel: null, maxTokens: 4096 });
  for (const field of ["apiKey", "headers", "maxImagesPerPrompt"]) {
    expect(untouched).not.toHaveProperty(field);
  }
  // An empty list of rows differs from null: it clears the headers. A blank image limit clears the
  // limit once images are on.
  const emptied = serverInput({ headerRows: [], supportsImages: true });
  expect([emptied?.headers, emptied?.maxImagesPerPrompt]).toEqual([{}, null]);
});

test("a stored key and the enabled models count only for the saved address", () => {
  const form = { apiKey: "", baseUrl: "https://ollama.com", modelId: "m", headerRows: null };
  const own = { ...saved, baseUrl: OLLAMA_CLOUD_BASE_URL, enabledModelIds: ["n"] };
  const other = { ...own, baseUrl: "http://box/v1" };
  expect(compatibleConnectionReady({ ...form, credential: own })).toBe(true);
  expect(compatibleConnectionReady({ ...form, credential: other })).toBe(false);
  // A header without a value blocks the connection even though the stored key would do.
  const headerRows = [{ name: "X-Team", value: "" }];
  expect(compatibleConnectionReady({ ...form, headerRows, credential: own })).toBe(false);
  expect([own, other].map((each) => savedCompatibleModelIds(each, form.baseUrl))).toEqual([
    ["n"],
    [],
  ]);
});
