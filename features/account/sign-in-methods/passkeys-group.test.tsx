/*
 * Takes the passkey list through a failed load, a retry, an addition and a deletion. The mocks
 * replace the requests and the ceremony with functions on one shared `server` object, so each step
 * shows on screen only if the component loads the list again or updates it itself.
 */
import { fireEvent, render, screen, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { answerAlert } from "#tests/alerts.ts";
import type { PasskeyEntry } from "#ui/sign-in/passkey-requests.ts";
import { PasskeysGroup, usePasskeys } from "./passkeys-group.tsx";

/**
 * Starts out down, so that the first load fails.
 */
const server = vi.hoisted(() => ({ isDown: true, passkeys: [] as PasskeyEntry[] }));

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));
// A browser has no passkeys; the ceremonies and requests have tests of their own.
vi.mock("#client/account/sign-in.ts", () => ({ passwordResetCapabilities: async () => ({}) }));
vi.mock("#ui/sign-in/passkeys.ts", () => ({
  passkeysAvailable: () => true,
  async addPasskey() {
    // Month 2 is March. Local midnight makes the date read Mar 4 in whatever time zone the test
    // runs.
    const createdAt = new Date(2026, 2, 4).toISOString(); // shown by the device's own calendar
    server.passkeys = [{ id: "a", name: null, createdAt }];
  },
}));
vi.mock("#ui/sign-in/passkey-requests.ts", () => ({
  listPasskeys: async () => (server.isDown ? Promise.reject(new Error("")) : server.passkeys),
  async deletePasskey(id: string) {
    // Makes a new array, so a list handed out earlier doesn't change under the component.
    server.passkeys = server.passkeys.filter((passkey) => passkey.id !== id);
  },
}));

/**
 * The hook has to run inside a component, and the group takes its result as a prop.
 */
const Passkeys = () => <PasskeysGroup passkeys={usePasskeys()} />;

test("the list is retried after a failure, and follows what is added and deleted", async () => {
  HTMLElement.prototype.hidePopover ??= () => {};
  render(<Passkeys />);
  await screen.findByText("Could not continue");
  // Has to come before the click, since the list request checks it when called.
  server.isDown = false;
  fireEvent.click(screen.getByText("Retry"));
  await waitFor(() => expect(screen.queryByRole("alert")).toBeNull());

  fireEvent.click(screen.getByText("Add passkey"));
  await screen.findByText("Mar 4, 2026");
  fireEvent.click(screen.getByText("Delete"));
  await answerAlert("Delete Passkey?", "Delete");
  await waitFor(() => expect(screen.queryByText("Passkey")).toBeNull());
});
