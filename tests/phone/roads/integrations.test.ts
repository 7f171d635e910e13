/*
 * Walks through the screens where a bot's abilities are extended: apps, custom sources and plugins
 * in the first test, skills in the second. Sign-ins that lead out of the app end in the fake
 * `links`, whose `opened` list grows in order, so the second sign-in is looked for at index 1.
 */
import { test } from "vitest";
import { signedIn } from "../app.ts";
import { links } from "../fakes/links.ts";

test("an app is connected and renamed, and a custom source and a plugin are added", async () => {
  const { phone } = await signedIn();
  await phone.open("/integrations");
  await phone.type("Search apps", "wish");
  await phone.press("Add Wishlist");
  await phone.until("the sign-in's page", () => links.of(phone).opened[0]?.includes("Wishlist"));
  await phone.press("Added");
  await phone.sees("Wishlist search item");
  await phone.type("Account label", "Gifts");
  // Leaving the screen saves the label without the field losing its focus first. Below, the blur
  // alone has to save it, while the screen stays open.
  await phone.back();
  await phone.seesNo("Account label");
  await phone.press("Added");
  await phone.sees("Remove Gifts");
  await phone.type("Account label", "Presents");
  phone.fire(await phone.find("Account label"), "topBlur", {});
  await phone.press("Remove Presents");
  await phone.seesNo("Account label");
  await phone.press("Uninstall");

  await phone.type("Search apps", "");
  await phone.press("Add custom");
  await phone.press("Toolquay");
  await phone.type("Toolquay token", "secret");
  await phone.press("Verify and add");
  await phone.sees("Remove Toolquay");

  await phone.press("Ledger");
  await phone.press("Connect");
  await phone.press("Sign in");
  await phone.until("the server's page", () => links.of(phone).opened[1]?.includes("Ledger"));
  await phone.back();
  await phone.sees("1 connector");
});

test("a skill is written, and a pack of skills is added", async () => {
  const { phone } = await signedIn();
  await phone.open("/skills");
  await phone.press("New skill");
  await phone.sees("SKILL.md");
  // Nothing was typed, so the name "my-skill" comes from the text that the editor starts with.
  await phone.press("Save");
  await phone.sees("my-skill");

  await phone.type("Search skills", "proof");
  await phone.press("Writing kit");
  await phone.press("2 more");
  await phone.sees("translate");
  await phone.press("Add");
  await phone.sees("Remove");
  await phone.back();
  await phone.sees("7 skills");
});
