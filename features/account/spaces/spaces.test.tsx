import { act, fireEvent, render, renderHook, screen, waitFor } from "@testing-library/react";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { answerAlert } from "#tests/alerts.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { SpaceAvailabilityPicker } from "./space-availability.tsx";
import { useSpaceOverrides } from "./use-space-overrides.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const service = serviceForEachTest();

async function openOtherSpace() {
  const { id } = await rpc("spaces/create", { name: "Garden" });
  const { result } = renderHook(() => useSpaceOverrides(id));
  await waitFor(() => expect(result.current.overrides.data).toEqual([]));
  return { id, result };
}

test("a customized setting opens its screen, but not over one that was opened meanwhile", async () => {
  const { id, result } = await openOtherSpace();
  await act(() => result.current.customize("confirmations", true));
  await act(() => result.current.customize("voice", true));
  const late = result.current.customize("models", true);
  stack.blur();
  await act(() => late);
  expect(stack.steps).toEqual([["navigate", { pathname: "/voice", params: { spaceId: id } }]]);
  expect(result.current.overrides.data).toEqual(["confirmations", "voice", "models"]);
  expect(await rpc("spaceSettings/overrides")).toEqual([]); // of the selected space
});

test("a space's vault goes only after a question, and stays when the server fails", async () => {
  const { result } = await openOtherSpace();
  await act(() => result.current.customize("credentials", true));
  async function turnOff(answer: string) {
    const turning = result.current.customize("credentials", false);
    await answerAlert("Delete this Space's credentials?", answer);
    await act(() => turning);
    return result.current.overrides.data;
  }
  expect(await turnOff("Cancel")).toEqual(["credentials"]);
  await service.fault({ procedure: "spaceSettings/setOverride", status: 500 });
  expect(await turnOff("Delete")).toEqual(["credentials"]);
  expect(result.current.saving.error).toBeDefined();
  expect(await turnOff("Delete")).toEqual([]);
});

function Item({ spaceIds }: { spaceIds: string[] }) {
  const [availability, setAvailability] = useState({ allSpaces: false, spaceIds });
  return (
    <SpaceAvailabilityPicker
      kind="install"
      id="a"
      availability={availability}
      onChanged={setAvailability}
    />
  );
}

test("the picker shows the spaces of an item as the server has them", async () => {
  HTMLElement.prototype.hidePopover ??= () => {};
  const { id } = await rpc("spaces/create", { name: "Garden" });
  render(<Item spaceIds={[service.spaceId, id]} />);
  const row = await screen.findByRole("button", { name: "Available in" });
  await service.fault({ procedure: "availability/set", status: 403, message: "Not here" });
  fireEvent.click(screen.getByText("All spaces"));
  await screen.findByText("Not here");
  expect(row.textContent).toContain("2 spaces");
  fireEvent.click(screen.getByText("Garden"));
  await waitFor(() => expect(row.textContent).toContain("Garden"));
  expect(screen.queryByText("2 spaces")).toBeNull();
});
