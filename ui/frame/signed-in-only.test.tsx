/*
 * Renders the guard after a token and a verified scope have been stored, and expects its children
 * in the first render.
 */
import { render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { currentApiBase } from "#client/session/server.ts";
import { currentSessionGeneration, saveSessionToken } from "#client/session/session.ts";
import { saveVerifiedIntegrationsScope } from "#client/session/verified-scope.ts";
import { SignedInOnly } from "./signed-in-only.tsx";

vi.mock("expo-router", () => import("#tests/router.ts"));

test("the first chat is drawn at once when home has found out who is signed in", async () => {
  await saveSessionToken("a-token");
  const scope = { apiBase: currentApiBase(), userId: "ada", spaceId: "home", selectionId: null };
  await saveVerifiedIntegrationsScope(currentSessionGeneration(), scope);
  render(<SignedInOnly route="thread">The chat</SignedInOnly>);
  // `getByText` doesn't wait, so children that appeared only after the guard's asynchronous token
  // check would fail here.
  expect(screen.getByText("The chat")).toBeDefined();
});
