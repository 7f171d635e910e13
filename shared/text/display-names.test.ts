import { expect, test } from "vitest";
import { accountDisplay, displayName, isOpaqueName } from "./display-names.ts";

test.each([
  ["0F3A1B2C-1111-2222-3333-444455556666", true],
  ["__default-bot__", true],
  ["cabcdefghijklmnopqrstuvw3", true],
  ["aaaaaaaaaaaaaaaaaaaaaaa7", true],
  ["Ab3dEf9hIjKlMn0pQrStU", true],
  ["BestSalesReportsTeams2x", true],
  ["WeeklySalesReportDraft2024", false],
  ["WeeklySalesReport2Draft", false],
  ["abcdefghijklmnopqrstuvwx", false],
  ["Ab3dEf9hIjKlMn0pQrS", false],
])("%s is opaque: %s", (name, opaque) => {
  expect(isOpaqueName(name)).toBe(opaque);
});

test.each([
  ["  Ada  ", "Ada"],
  ["Мария", "Мария"],
  ["小红", "小红"],
  [null, "Bot"],
  ["  ", "Bot"],
  ["!!!", "Bot"],
  [" __bot__ ", "Bot"],
])("the name %j is shown as %s", (name, shown) => {
  expect(displayName(name, "Bot")).toBe(shown);
});

test.each([
  [{ name: "Ada", email: "x@y.z", image: "a.png" }, "Ada", "A", "a.png"],
  [{ name: "ADA", email: " ada@y.z " }, "ada@y.z", "A", null],
  [{ name: "ada@y.z", email: "ADA@y.z" }, "ADA@y.z", "A", null],
  [{ name: "-", image: "" }, "You", "Y", null],
  [{ name: " “ßeta”" }, "“ßeta”", "SS", null],
])("the account %j", (account, label, initial, image) => {
  expect(accountDisplay(account, "You")).toEqual({ label, initial, image });
});

test("a label without a letter has no initial", () => {
  expect(accountDisplay({}, "?").initial).toBeNull();
});
