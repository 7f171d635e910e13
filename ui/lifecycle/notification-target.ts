import { isRecord, type JsonObject } from "#contract/record.ts";
import type { NotificationResponse } from "#platform/device/notifications.ts";

/** The chat that a notification or a link leads to, as a route. */
export type OpenTarget =
  | { pathname: "/thread"; params: { botId: string } & Record<string, string> }
  | { pathname: "/group-thread"; params: { groupId: string } & Record<string, string> };

/** The server's push notices and the app's own service write the same fields differently. */
function read(payload: JsonObject, key: string): string | undefined {
  const plain = payload[key];
  const value = typeof plain === "string" ? plain : payload[`velmorix.${key}`];
  return typeof value === "string" ? value.trim() || undefined : undefined;
}

export function notificationOpenTarget(payload: unknown): OpenTarget | null {
  if (!isRecord(payload)) return null;
  const params: Record<string, string> = {};
  for (const key of ["threadId", "spaceId", "name"]) {
    const value = read(payload, key);
    if (value) params[key] = value;
  }
  const groupId = read(payload, "groupId");
  if (groupId) return { pathname: "/group-thread", params: { groupId, ...params } };
  const botId = read(payload, "botId");
  return botId ? { pathname: "/thread", params: { botId, ...params } } : null;
}

/** The buttons of a notification do their own things. */
export const notificationResponseRoute = ({
  data,
  isDefaultAction,
}: NotificationResponse): OpenTarget | null =>
  isDefaultAction ? notificationOpenTarget(data) : null;

export function notificationOpenTargetFromLink(link: string): OpenTarget | null {
  const address = parse(link);
  if (address?.protocol !== "tovela:") return null;
  const route = (address.host || address.pathname.replace(/^\//, "")).replace(/\/$/, "");
  const { botId, groupId, ...payload } = Object.fromEntries(address.searchParams);
  if (route === "thread") return notificationOpenTarget({ ...payload, botId });
  return route === "group-thread" ? notificationOpenTarget({ ...payload, groupId }) : null;
}

function parse(link: string): URL | undefined {
  try {
    return new URL(link);
  } catch {
    return undefined;
  }
}

/** Screens of the same chat have the same key, and the stack keeps one of them. */
export function threadRouteId(
  name: string,
  params: Readonly<Record<string, unknown>>,
): string | undefined {
  const id = params["groupId"] ?? params["botId"];
  return typeof id === "string" && id ? JSON.stringify([name, id]) : undefined;
}
