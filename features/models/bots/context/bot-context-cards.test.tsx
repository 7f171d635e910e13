/*
 * Renders the cards with only a bot id, so that they have to load their own data.
 */
import { render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { BotContextCards } from "./bot-context-cards.tsx";

vi.mock("expo-router", () => import("#tests/router.ts"));

const service = serviceForEachTest();

test("the cards load the work of their bot", async () => {
  const { botId } = service;
  // Created before the render, so the first load can already find it.
  await rpc("scratchpad/create", { botId, title: "Water the plants" });
  render(<BotContextCards botId={botId} />);
  expect(await screen.findByText("Water the plants")).toBeDefined();
});
