/*
 * Reads and changes a map from sender id to policy, and translates a listening mode to and from a
 * nullable boolean. Changes leave the given map alone and return a new one made by withPolicy.
 * Rollups chosen in withSenderMode go on through withRollupHours, so their hours are limited in
 * one place.
 */
import type {
  AutomatedSender,
  AutomatedSenderPolicies,
  AutomatedSenderPolicy,
  AutomatedSenderPolicyMode,
} from "#contract/bots/external-conversations.ts";

export type ListenMode = "inherit" | "listen" | "mentions";

export const AUTOMATED_SENDER_MODES = ["ignore", "rollup", "action", "user"] as const;
export const DEFAULT_ROLLUP_HOURS = 6;
const MAX_ROLLUP_HOURS = 720;

export const listenMode = (isAmbient: boolean | null): ListenMode =>
  isAmbient === null ? "inherit" : isAmbient ? "listen" : "mentions";

/**
 * The inverse of listenMode: null, true and false each survive the round trip.
 */
export const ambientValue = (mode: ListenMode): boolean | null =>
  mode === "inherit" ? null : mode === "listen";

/** Those who have posted and those who have a policy, by name. */
export function roomAutomatedSenders(
  policies: AutomatedSenderPolicies,
  posting: readonly AutomatedSender[],
): AutomatedSender[] {
  const known = Object.entries(policies).map(([id, { name }]) => ({ id, name }));
  // The last pair for an id wins, so posters must come after the policies for their present names
  // to count.
  const byId = new Map([...known, ...posting].map(({ id, name }) => [id, { id, name }]));
  return [...byId.values()].toSorted((a, b) => a.name.localeCompare(b.name));
}

/** A sender's id is outside text, and may be "constructor". */
export function senderPolicy(
  policies: AutomatedSenderPolicies,
  { id, name }: AutomatedSender,
): AutomatedSenderPolicy {
  return (Object.hasOwn(policies, id) ? policies[id] : undefined) ?? { name, mode: "ignore" };
}

export function withSenderMode(
  policies: AutomatedSenderPolicies,
  sender: AutomatedSender,
  mode: AutomatedSenderPolicyMode,
): AutomatedSenderPolicies {
  // The new entry has no hours, so going back to "rollup" later starts from six again.
  if (mode !== "rollup") return withPolicy(policies, sender.id, { name: sender.name, mode });
  const { rollupHours = DEFAULT_ROLLUP_HOURS } = senderPolicy(policies, sender);
  return withRollupHours(policies, sender, rollupHours);
}

export function withRollupHours(
  policies: AutomatedSenderPolicies,
  { id, name }: AutomatedSender,
  hours: number,
): AutomatedSenderPolicies {
  // Without the check, NaN would pass through the limits and Infinity would become 720. Rounding
  // comes first, so 0.4 turns into 0 and is then raised to 1.
  const rollupHours = Number.isFinite(hours)
    ? Math.min(MAX_ROLLUP_HOURS, Math.max(1, Math.round(hours)))
    : DEFAULT_ROLLUP_HOURS;
  return withPolicy(policies, id, { name, mode: "rollup", rollupHours });
}

/** Through entries, because an assignment to "__proto__" would replace the map's prototype. */
const withPolicy = (policies: AutomatedSenderPolicies, id: string, policy: AutomatedSenderPolicy) =>
  Object.fromEntries([...Object.entries(policies), [id, policy] as const]);
