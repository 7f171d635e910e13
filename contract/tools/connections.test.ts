/*
 * Checks which integration settings are accepted and what parsing makes of them, including the
 * default environment and trimmed keys.
 */
import { expect, test } from "vitest";
import { IntegrationProviderConfigSchema } from "./connections.ts";

const pipedream = { provider: "pipedream", clientId: "c", clientSecret: "s", projectId: "p" };

test.each([
  [pipedream, { ...pipedream, environment: "production" }],
  [
    { provider: "composio", apiKey: " key " },
    { provider: "composio", apiKey: "key" },
  ],
  [{ provider: "composio", apiKey: "  " }, undefined],
  [{ ...pipedream, provider: "composio" }, undefined],
])("settings %j", (settings, parsed) => {
  // `data` is undefined after a failed parse, so one comparison covers accepted and refused
  // settings.
  expect(IntegrationProviderConfigSchema.safeParse(settings).data).toEqual(parsed);
});
