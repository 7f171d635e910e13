/*
 * Changes a bot's name, instructions, avatar and advanced settings in one go, saves them, and then
 * takes back the instructions alone. The second half relies on the first, since the history entry
 * and the exported file come from what was saved there.
 */
import { expect, test } from "vitest";
import { signedIn } from "../app.ts";
import { sharing } from "../fakes/sharing.ts";

test("a bot is set up anew from its profile", async () => {
  const { phone } = await signedIn();
  await phone.press(/^Ada/);
  await phone.press("Bot actions");
  await phone.press("Profile");
  await phone.sees(/^\d on$/);
  await phone.press("Chat settings");

  await phone.press("Edit name");
  await phone.type("Name", "Grace");
  await phone.press("Save");
  await phone.press(/^Complete Compare night trains/);
  await phone.seesNo("Show more");
  await phone.type("Instructions", "Answer in rhymes.");
  await phone.press("Edit avatar");
  await phone.press("Icon set");
  await phone.press("Original");
  await phone.press("Shape 4");
  await phone.press("Done");
  await phone.press("Advanced");
  await phone.press("Thinking");
  await phone.press("High");
  await phone.press("Private");
  await phone.press("Read replies aloud");
  await phone.press("Save");
  await phone.sees("Artifacts");
  await phone.sees("Grace");

  await phone.press("Chat settings");
  await phone.press("Instruction history");
  await phone.press(/\(Edited\)$/);
  await phone.press("Restore");
  await phone.seesNo("Answer in rhymes.");
  await phone.press("Advanced");
  // Restoring old instructions must leave the other settings as saved, so the thinking level is
  // still "High".
  await phone.sees("High");
  await phone.press("Export");
  const file = await phone.until("the share sheet", () => sharing.of(phone)[0]);
  // The exported file bears the new name, which shows that the rename outlasted the restore.
  expect(file.uri).toMatch(/Grace\.json$/);
});
