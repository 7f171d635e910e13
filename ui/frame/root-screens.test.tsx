/*
 * Compares `inRouterOrder` with the router's own comparator on the names found in two real route
 * folders, so a new screen file is covered without a change here.
 */
import { readdirSync } from "node:fs";
import { sortRoutesWithInitial } from "expo-router/build/Route";
import { expect, test, vi } from "vitest";
import { inRouterOrder } from "./root-screens.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));

const screen = { contextKey: "", dynamic: null, children: [], loadRoute: () => ({}) };

test.each([
  ["app", "index"],
  ["app/(settings)", undefined],
])("the screens of %s are declared in the router's own order", (folder, initial) => {
  // The path is relative, so the tests have to run from the directory that holds `app`.
  const routes = readdirSync(folder)
    .filter((name) => !/^[_+]/.test(name))
    .map((name) => name.replace(".tsx", ""))
    .map((name) => ({ ...screen, type: "route" as const, name, route: name }));
  // The list is reversed before `inRouterOrder` sorts it, so leaving the order as found would not
  // pass.
  const own = routes.toSorted(sortRoutesWithInitial(initial)).map(({ name }) => name);
  expect(
    routes
      .toReversed()
      .toSorted(inRouterOrder)
      .map(({ name }) => name),
  ).toEqual(own);
});
