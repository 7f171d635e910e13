import { test } from "vitest";
import { inChat, send, signedIn } from "../app.ts";

test("a chat is organized, a group made and renamed, and a message found", async () => {
  const { phone } = await signedIn({ hasScreenReader: true });
  await phone.longPress(/^Nora/);
  await phone.press("New section");
  await phone.type("Section name", "Work");
  await phone.press("Create section");
  await phone.sees("Collapse Work");
  await phone.seesNo("Move to");
  phone.fire(
    await phone.find(({ given }) => given["accessibilityLabel"] === "Ada"),
    "topAccessibilityAction",
    { actionName: "unread" },
  );
  await phone.sees("Ada, unread");

  await phone.press("Create");
  await phone.press("New group chat");
  await phone.sees("Search bots"); // home has an Otto, too
  await phone.press("Otto");
  await phone.press("Milo");
  await phone.press("Next");
  await phone.sees("Skip");
  await phone.back();
  await phone.sees("Remove Milo");
  await phone.press("Next");
  await phone.press("Skip");
  await phone.sees("Message Otto, Milo");
  await phone.press("Otto, Milo, Group settings");
  await phone.type("Name", "Garden");
  await phone.press("Save");
  await phone.sees("Message Garden");
  await phone.back();

  await phone.press("Search");
  await phone.type("Search", "three days");
  await phone.press("Milo, Message");
  await phone.sees("Three days in Lisbon, please");
  await phone.back();

  await phone.press("Create");
  await phone.press("New private space");
  await phone.type("Name", "Club");
  await phone.press("Create space");
  await phone.sees("Space actions for Club");
});

test("a stretch of a message is selected and quoted, and two bots' chat is read", async () => {
  const { phone } = await inChat();
  await phone.longPress(/^Hi! Write/);
  await phone.press("Select text");
  await phone.press("Done");
  await phone.longPress(/^Hi! Write/);
  await phone.press("Quote");
  const text = await phone.find(({ given }) => given["accessibilityLabel"] === "Select text");
  phone.fire(text, "topSelectionChange", { selection: { start: 14, end: 3 } });
  await phone.press("Quote");
  await phone.sees("Write help");

  await send(phone, "peer");
  await phone.press(/Messaged Milo/);
  await phone.sees("Ada, Milo");
  await phone.sees("Is Friday free?");
});
