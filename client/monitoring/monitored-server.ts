import type { SecureStorage } from "#platform/device/secure-store.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { readBoundedJsonResponse } from "#shared/net/bounded-response.ts";
import { API_BASE_STORAGE_KEY, defaultApiBase } from "../session/address.ts";
import { isMonitoringUserId } from "./scrub.ts";

/** Before anything is loaded, and while the app is ending, nothing can wait for an answer. */
export type StoreNow = Pick<SecureStorage, "readNow" | "writeNow">;

const MAX_CONFIG_BYTES = 65_536;

/** What a server wants to be told of crashes. Without a key, nothing. */
export interface MonitoringConfig {
  dsn: string;
  environment: string | undefined;
  userId: string | undefined;
}

/** Of the server in use, or that of the next launch. Can fail. */
export function selectedServerOrigin(store: StoreNow | undefined): string {
  return new URL(store?.readNow(API_BASE_STORAGE_KEY) || defaultApiBase()).origin;
}

/** Undefined when the server can't say. */
export async function readMonitoringConfig(
  apiBase: string,
  headers: Readonly<Record<string, string>>,
  fetchFn: typeof fetch,
  signal: AbortSignal,
): Promise<MonitoringConfig | undefined> {
  const address = `${apiBase}/api/monitoring/config`;
  const response = await fetchFn(address, { headers, credentials: "omit", signal });
  if (!response.ok) return undefined;
  const body = await readBoundedJsonResponse(response, MAX_CONFIG_BYTES, signal);
  if (typeof body !== "object" || body === null || Array.isArray(body)) return undefined;
  const { dsn, environment, userId } = asRecord(body);
  return {
    dsn: typeof dsn === "string" ? dsn : "",
    environment: typeof environment === "string" ? environment : undefined,
    userId: isMonitoringUserId(userId) ? userId : undefined,
  };
}

/** Reports go to the server that the person works with, whatever host the key names. */
export function nativeMonitoringDsn(apiBase: string, dsn: string, surface: string): string {
  const { protocol, host, pathname } = new URL(apiBase);
  const folder = pathname.replace(/\/$/, "");
  const { username } = new URL(dsn);
  return `${protocol}//${username}@${host}${folder}/api/monitoring/native/${surface}/0`;
}
