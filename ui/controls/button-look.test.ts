import { expect, test } from "vitest";
import { darkTokens as tokens } from "../theme/tokens.ts";
import {
  actionAccessibilityState,
  actionColors,
  actionFills,
  type ActionLook,
  actionMetrics,
  actionProminence,
} from "./button-look.ts";

const look = (given: Partial<ActionLook>, selected?: boolean, fill?: boolean) => {
  const { prominence = "primary" } = given;
  const full = { ...given, prominence };
  const colors = actionColors(
    full,
    actionProminence(prominence, selected),
    actionFills(prominence, fill),
    tokens,
  );
  const { minHeight, fontSize, fontWeight } = actionMetrics(full);
  return { ...colors, minHeight, fontSize, fontWeight };
};

test("the look of a button", () => {
  const clear = "transparent";
  expect(look({})).toEqual({
    background: tokens.primary,
    label: tokens.primaryForeground,
    minHeight: 48,
    fontSize: 16,
    fontWeight: "600",
  });
  expect(look({}, undefined, false).background).toBe(tokens.primary);
  expect(look({ prominence: "destructive" }).background).toBe(tokens.destructiveFill);
  expect(look({ prominence: "destructive" }, undefined, false)).toMatchObject({
    background: clear,
    label: tokens.destructive,
    border: tokens.border,
  });
  expect(look({ prominence: "quiet" }, true).background).toBe(tokens.primary);
  expect(look({ prominence: "quiet" }, false).border).toBe(tokens.border);
  expect(look({ variant: "text" }, true)).toMatchObject({ background: clear, label: tokens.link });
  expect(look({ variant: "text", prominence: "destructive" }).minHeight).toBe(44);
  expect(look({ size: "compact", prominence: "quiet" })).toMatchObject({
    fontSize: 13,
    fontWeight: "400",
  });
  expect(look({ size: "compact", prominence: "secondary" }).fontWeight).toBe("600");
});

test("a button says of its state only what differs", () => {
  expect(actionAccessibilityState(false)).toBeUndefined();
  expect(actionAccessibilityState(true)).toEqual({ disabled: true });
  expect(actionAccessibilityState(false, false)).toEqual({ selected: false });
});
