/*
 * Sets up AI models on the phone: a fallback from a provider that needs an account, then a server
 * of one's own that speaks the OpenAI protocol. Both start at the models screen and end with a
 * provider that shows as connected.
 */
import { expect, test } from "vitest";
import { signedIn } from "../app.ts";
import { links } from "../fakes/links.ts";

test("a provider is connected for a fallback, and managed from its row", async () => {
  const { phone } = await signedIn();
  await phone.open("/models");
  await phone.press("Options for Example Large");
  await phone.press("Thinking");
  await phone.press("High");
  await phone.sees("Example Models, Thinking: High");

  await phone.press("Add fallback");
  await phone.type("Search", "quay");
  await phone.press("Quayside");
  await phone.press("Sign in with Quayside");
  await phone.sees("Then paste the code here.");
  await phone.until("the provider's page", () => links.of(phone).opened[0]);
  // The wait above is over with the first address. Comparing the whole list shows that nothing
  // else was opened.
  expect(links.of(phone).opened).toEqual(["https://quayside.example/sign-in"]);
  // Giving up the sign-in leads back to the choice of ways to connect, where a key is used
  // instead.
  await phone.press("Cancel");
  await phone.sees("Sign in with Quayside");
  await phone.type("sk-…", "sk-example-key");
  await phone.press("Connect API key");

  await phone.press("South: Reef (Quayside)");
  await phone.press("Options for South: Reef");
  await phone.press("Manage Quayside");
  await phone.sees("Connected");
});

test("a compatible server is asked for its models and saved", async () => {
  const { phone } = await signedIn();
  await phone.open("/models");
  await phone.press("Add provider");
  await phone.press("OpenAI-compatible");
  await phone.type("OpenAI-compatible server URL", "http://box:8000");
  await phone.press("Find models");
  // This name wasn't typed anywhere, so it comes from asking the server for its models.
  await phone.sees("home-coder");
  await phone.press("Advanced");
  await phone.press("Add header");
  await phone.type("Header name", "X-Team");
  await phone.type("Header value", "blue");
  await phone.press("Save");
  await phone.sees("Saved.");
  await phone.sees("Connected");
});
