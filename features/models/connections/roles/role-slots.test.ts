import { expect, test } from "vitest";
import { modelRoleChoiceKey } from "#contract/models/backups.ts";
import { pickerKeyOf, type RoleSlot, slotChange, slotChoices } from "./role-slots.ts";

const model = (modelId: string) => ({ provider: "acme", modelId, credentialId: "one" });
const [a, b, c] = [model("a"), model("b"), model("c")];
const option = (choice: typeof a) => ({
  ...choice,
  label: "",
  providerName: "",
  connectionName: "",
});

test.each<[typeof a | null, RoleSlot, typeof a, object]>([
  [a, 0, c, { primary: c, backups: [b] }],
  [a, 2, a, { primary: b, backups: [a] }],
  [null, "add", a, { backups: [b, c, a] }],
  [a, "add", a, { backups: [b, c] }],
  [null, 0, a, { backups: [a, c] }],
  [null, "empty primary", b, { primary: b, backups: [c] }],
])("with the primary %j before b and c, slot %s takes %j", (primary, slot, picked, change) => {
  expect(slotChange({ primary, backups: [b, c] }, slot, option(picked))).toStrictEqual(change);
});

test("an entry without a connection stands for its model on all of them", () => {
  const options = [a, b].flatMap((each) => [
    option(each),
    option({ ...each, credentialId: "two" }),
  ]);
  const anyA = { provider: "acme", modelId: "a" };
  const settings = { primary: anyA, backups: [b] };
  expect(slotChoices(settings, "add", options).map(({ key }) => key)).toEqual([
    modelRoleChoiceKey({ ...b, credentialId: "two" }),
  ]);
  expect(slotChoices(settings, 1, options)).toHaveLength(4);
  expect(pickerKeyOf(anyA, options)).toBe(modelRoleChoiceKey(a));
});
