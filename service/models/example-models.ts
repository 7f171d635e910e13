/*
 * Holds a made-up catalogue of models, put together from parts. Each of the three named providers
 * has an object with its shared fields, which is spread into an entry before the entry's own
 * fields, so the later ones win. The model choices further down name entries by provider and id,
 * and have to match the list.
 */
import type { ModelCatalogEntry } from "#contract/models/catalog.ts";
import { OPENAI_COMPATIBLE_PROVIDER_ID } from "#contract/models/connections.ts";

/**
 * Leaves out the two fields that each entry has to give for itself.
 */
type Provider = Omit<ModelCatalogEntry, "id" | "label">;

const byKey: Provider = {
  provider: "example",
  providerName: "Example Models",
  billing: "By use",
  auth: "api-key",
};

const bySignIn: Provider = {
  provider: "lantern",
  providerName: "Lantern",
  billing: "Subscription",
  auth: "oauth",
  signIn: "device-code",
  oauthLabel: "Sign in with Lantern",
  subscription: true,
};

const byBoth: Provider = {
  provider: "quayside",
  providerName: "Quayside",
  billing: "By use or subscription",
  auth: "both",
  signIn: "auth-url",
  oauthLabel: "Sign in with Quayside",
};

/**
 * With satisfies the fields are checked against the catalogue's type, yet they stay known as
 * present instead of optional.
 */
const thinks = {
  reasoning: true,
  thinkingLevels: ["off", "low", "medium", "high", "xhigh"],
} satisfies Partial<ModelCatalogEntry>;

/** The one model that needs no connection. */
export const deploymentModel = { provider: "example", modelId: "house-mini" };

/** What a newcomer's connection runs. */
export const firstModel = { provider: "example", modelId: "example-large" };

/**
 * A provider can be connected only if it has an entry here, which is why the compatible servers
 * have a placeholder. House Mini spreads byKey first, so its "Included" replaces "By use".
 */
export const exampleModels: ModelCatalogEntry[] = [
  { ...byKey, ...thinks, id: "example-large", label: "Example Large", recommended: true },
  { ...byKey, id: "example-swift", label: "Example Swift", images: true },
  { ...byKey, id: "example-text", label: "Example Text", images: false },
  { ...byKey, id: "example-judge", label: "Example Judge", protocol: "decisions" },
  { ...bySignIn, ...thinks, id: "lantern-2", label: "Lantern 2", recommended: true },
  { ...bySignIn, id: "lantern-2-mini", label: "Lantern 2 Mini" },
  { ...byBoth, ...thinks, id: "north/aurora", label: "North: Aurora", recommended: true },
  { ...byBoth, id: "north/frost", label: "North: Frost", images: false },
  { ...byBoth, id: "south/reef", label: "South: Reef" },
  {
    provider: OPENAI_COMPATIBLE_PROVIDER_ID,
    providerName: "OpenAI-compatible",
    billing: "Your server",
    auth: "api-key",
    id: "custom",
    label: "Your own model",
    placeholder: true,
  },
  {
    ...byKey,
    billing: "Included",
    id: deploymentModel.modelId,
    label: "House Mini",
    managed: true,
  },
];

/** What any compatible server is said to have. */
export const compatibleServerModels = ["home-8b", "home-32b", "home-coder"];
