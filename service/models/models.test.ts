/*
 * Tests the choice of models, the hiding of secrets and the sign-in at a provider through calls to
 * a running server. Each test gets a client of its own from start, which also has the server
 * closed when the test ends.
 */
import { expect, onTestFinished, test } from "vitest";
import { caller, open, signUp } from "../test-client.ts";

async function start() {
  const client = await open();
  onTestFinished(client.server.close);
  return client;
}

test("a space's own main model counts only while the space overrides the account", async () => {
  const { call } = await start();
  const primary = { provider: "example", modelId: "house-mini" };
  await call("models/setRole", { role: "main", scope: "space", primary });
  // The space's choice is stored by now, but the newcomer's first model still answers.
  expect((await call("me")).defaultModel).toBe("example-large");
  await call("spaceSettings/setOverride", { setting: "models", enabled: true });
  expect((await call("me")).defaultModel).toBe("house-mini");
  const account = await call("models/role", { role: "main", scope: "account" });
  expect(account.primary.modelId).toBe("example-large");
});

test("keys and the values of headers are never given back", async () => {
  const { call } = await start();
  // Both secret values contain "hidden", so one search through the answers covers them. The
  // header's name may come back.
  const secrets = { apiKey: "sk-hidden", headers: { "X-Team": "hidden" } };
  const server = { provider: "openai-compatible", baseUrl: "http://box", modelId: "m" };
  const answers = [
    await call("models/connect", { ...server, ...secrets }),
    await call("models/credentials"),
  ];
  expect(answers[0]).toMatchObject({ hasKey: true, headerNames: ["X-Team"] });
  expect(JSON.stringify(answers)).not.toContain("hidden");
});

test("a sign-in is pending twice, and belongs to the person who began it", async () => {
  const { server, call, post } = await start();
  const { loginId } = await call("models/beginOAuth", { provider: "lantern", makeDefault: true });
  expect((await post("models/finishOAuth", { loginId })).status).toBe(400);
  const next = async () => (await call("models/completeOAuth", { loginId })).status;
  expect([await next(), await next(), await next()]).toEqual(["pending", "pending", "ready"]);

  // Bob tries once the sign-in is ready and before it is finished, so the 404 can only come from
  // his being someone else.
  const other = caller(server.url, await signUp(server.url, "bob@example.com"));
  expect((await other.post("models/finishOAuth", { loginId })).status).toBe(404);
  expect(await call("models/finishOAuth", { loginId })).toMatchObject({
    authKind: "oauth",
    isDefault: true,
  });
});
