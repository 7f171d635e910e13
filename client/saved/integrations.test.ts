/*
 * Checks that saved lists are given back only to their owner and only whole, on a disk that is a
 * Map from path to text.
 */
import { expect, test, vi } from "vitest";
import { files } from "#platform/device/files.ts";
import { readIntegrationsCache, writeIntegrationsCache } from "./integrations.ts";

const scope = { apiBase: "https://agents.example", userId: "u/1", spaceId: "s" };
const app = {
  connectorId: "composio",
  slug: "mail",
  name: "Mail",
  logo: null,
  connected: false,
  noAuth: false,
};

test("the lists come back for the same server, person and space alone", ({ onTestFinished }) => {
  const disk = new Map<string, string>();
  onTestFinished(() => void vi.restoreAllMocks());
  vi.spyOn(files, "exists").mockImplementation((path) => disk.has(path));
  vi.spyOn(files, "readText").mockImplementation((path) => disk.get(path) ?? "");
  vi.spyOn(files, "writeText").mockImplementation((path, text) => void disk.set(path, text));

  expect(readIntegrationsCache(scope)).toBeNull();
  writeIntegrationsCache(scope, { catalog: [app], connections: [] });
  expect(readIntegrationsCache(scope)).toEqual({ catalog: [app], connections: [] });
  expect(readIntegrationsCache({ ...scope, spaceId: "t" })).toBeNull();

  for (const [path, text] of disk) {
    // The path stays right while the key inside names another person, as when a file system takes
    // two names for one.
    disk.set(path, text.replace("u/1", "u/2"));
    expect(readIntegrationsCache(scope)).toBeNull();
    // Starts from the good text again, so the key fits and only the missing slug spoils it.
    disk.set(path, text.replace('"slug":"mail",', ""));
    expect(readIntegrationsCache(scope)).toBeNull();
  }
});
