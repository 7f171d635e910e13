/*
 * Drives the catalogue store with plain loaders, and with short names as scopes, since the store
 * only compares them. The tests cover a shared load, a failure, an abort and a change of scope.
 */
import { beforeEach, expect, test } from "vitest";
import type { ConnectionCatalogItem } from "#contract/tools/connections.ts";
import {
  connectionCatalogLoading,
  loadedConnectionCatalog,
  requestConnectionCatalog,
  resetConnectionCatalog,
  subscribeConnectionCatalog,
} from "./connection-catalog.ts";

/**
 * Empty but truthy, so the store counts it as loaded, unlike undefined.
 */
const catalog: ConnectionCatalogItem[] = [];
const failing = () => Promise.reject(new Error("Busy"));

beforeEach(resetConnectionCatalog);

test("those who ask for one space share one load, and its failure keeps what was there", async () => {
  let calls = 0;
  let changes = 0;
  const end = subscribeConnectionCatalog(() => (changes += 1));
  const load = async () => {
    calls += 1;
    return catalog;
  };
  const loads = [requestConnectionCatalog("home", load), requestConnectionCatalog("home", load)];
  expect([connectionCatalogLoading("home"), connectionCatalogLoading("work")]).toEqual([
    true,
    false,
  ]);
  expect(await Promise.all(loads)).toEqual([catalog, catalog]);
  // The second request got the first one's promise without a call of `load`, and listeners heard
  // of the arrival alone, not of the start.
  expect([calls, changes]).toEqual([1, 1]);

  await expect(requestConnectionCatalog("home", failing)).rejects.toThrow("Busy");
  expect([loadedConnectionCatalog("home"), connectionCatalogLoading("home")]).toEqual([
    catalog,
    false,
  ]);
  end();
});

test("what comes for another space, or after it was given up, is not kept", async () => {
  const controller = new AbortController();
  const late = requestConnectionCatalog("home", async () => catalog, controller.signal);
  controller.abort();
  // The abort ends the loading at once, though the promise of `late` still resolves.
  expect(connectionCatalogLoading("home")).toBe(false);
  const other = requestConnectionCatalog("home", async () => catalog);
  // Takes the store's single place, so the answer for `other` is dropped when it arrives.
  const next = requestConnectionCatalog("work", async () => undefined);
  await Promise.all([late, other, next]);
  expect([loadedConnectionCatalog("home"), loadedConnectionCatalog("work")]).toEqual([
    undefined,
    undefined,
  ]);
});
