import { expect, test } from "vitest";
import { browsersOwn, type Import, importsHoldingCircles } from "./lint-rooms.ts";

const straight: Import[] = [
  ["ui/forms/page.tsx", "ui/controls/button.tsx"],
  ["ui/forms/field.tsx", "ui/controls/button.tsx"],
  ["ui/controls/button.tsx", "ui/theme/tokens.ts"],
  ["ui/controls/menu/menu.tsx", "ui/theme/tokens.ts"],
  ["ui/theme/tokens.ts", "ui/look.ts"],
  ["ui/look.ts", "ui/forms/page.tsx"],
  ["ui/theme/tokens.ts", "client/forms/form.ts"],
];

test("finds the imports that lead from a room back to one that needs it", () => {
  const back: Import = ["ui/theme/paint.ts", "ui/forms/page.tsx"];
  expect(importsHoldingCircles(straight, "ui")).toEqual([]);
  expect(importsHoldingCircles([back, ...straight], "ui")).toEqual([back]);
  expect(importsHoldingCircles([back, ...straight], "client")).toEqual([]);
});

test("finds what only browsers use under the name of phone code", () => {
  const roads: Import[] = [
    ["platform/lists/list.web.tsx", "platform/lists/scroll.ts"],
    ["platform/lists/list.web.tsx", "platform/lists/rows.ts"],
    ["platform/lists/list.tsx", "platform/lists/rows.ts"],
    ["platform/lists/list.web.tsx", "platform/lists/page.web.ts"],
  ];
  expect(browsersOwn(roads)).toEqual(["platform/lists/scroll.ts"]);
});
