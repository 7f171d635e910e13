import { test } from "vitest";
import { signedIn } from "../app.ts";

test("the account is looked through, changed and left", async () => {
  const { phone } = await signedIn();
  await phone.press("Account");
  await phone.sees(/\d+ runs, [\d,]+ tokens/);
  await phone.sees("Embedded");
  await phone.press("Edit name");
  await phone.type("Name", "Ada Lovelace");
  await phone.press("Save");
  await phone.sees("Ada Lovelace");
  await phone.press("Approvals");
  await phone.press("Never ask");
  await phone.sees("Never ask");
  await phone.press("Scheduled tasks");

  await phone.press("AI data sharing");
  await phone.press("Allow Example Memory on mobile");
  await phone.press("Allow");
  await phone.back();

  await phone.press("Archived");
  await phone.longPress("Vera");
  await phone.press("Restore");
  await phone.seesNo("Vera");
  await phone.back();

  await phone.press("Delete account");
  await phone.sees("Delete your account?");
  await phone.press("Cancel");
  await phone.press("Sign out");
  await phone.sees("Email");
});

test("a newcomer to a managed deployment gets past its survey", async () => {
  const { phone } = await signedIn({ server: { managed: true } });
  await phone.press("Account");
  await phone.sees("ada@example.com");
  await phone.seesNo("Usage");
});
