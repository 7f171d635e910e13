/**
 * Clients send their kind and build with every request, as "mobile/20260914083000", so that a
 * server can refuse those that are too old to work with it.
 */
export const CLIENT_BUILD_HEADER = "x-tovela-client-build";
export const SERVER_BUILD_HEADER = "x-tovela-build";

export const CLIENT_UPDATE_REQUIRED = "CLIENT_UPDATE_REQUIRED";
export const CLIENT_UPDATE_REQUIRED_STATUS = 426;

export const CLIENT_KINDS = ["web", "mobile"] as const;
export type ClientKind = (typeof CLIENT_KINDS)[number];

/** Where the app is updated outside its own update channel. */
export const IOS_APP_STORE_URL = "https://apps.velmorix.example/ios";
export const ANDROID_APK_URL = "https://downloads.velmorix.example/velmorix.apk";

export interface ClientBuild {
  kind: ClientKind;
  build: string;
}

export type MinimumClientBuilds = Partial<Record<ClientKind, string>>;

/** The UTC time of the build as YYYYMMDDHHMMSS: such texts sort by time. */
export function buildIdAt(time: Date): string {
  return time.toISOString().replace(/\D/g, "").slice(0, 14);
}

export function isBuildId(value: unknown): value is string {
  return typeof value === "string" && /^\d{14}$/.test(value);
}

export function compareBuilds(left: unknown, right: unknown): -1 | 0 | 1 | null {
  if (!isBuildId(left) || !isBuildId(right)) return null;
  if (left === right) return 0;
  return left < right ? -1 : 1;
}

export function formatClientBuild(kind: ClientKind, build: string): string {
  return `${kind}/${build}`;
}

export function parseClientBuild(text?: string | null): ClientBuild | null {
  return clientBuild((text ?? "").trim().split("/"));
}

function clientBuild([kind, build, ...rest]: string[]): ClientBuild | null {
  const known = CLIENT_KINDS.find((each) => each === kind);
  return known && isBuildId(build) && rest.length === 0 ? { kind: known, build } : null;
}

/** Reads the server setting "web=YYYYMMDDHHMMSS, mobile=YYYYMMDDHHMMSS". */
export function parseMinimumClientBuilds(text?: string | null): MinimumClientBuilds {
  const minimum: MinimumClientBuilds = {};
  for (const entry of (text ?? "").split(",").map((piece) => piece.trim())) {
    if (!entry) continue;
    const parsed = clientBuild(entry.split("=").map((part) => part.trim()));
    if (!parsed) {
      throw new Error(
        `Invalid TOVELA_MIN_CLIENT_BUILD entry "${entry}": use web=YYYYMMDDHHMMSS or mobile=YYYYMMDDHHMMSS`,
      );
    }
    minimum[parsed.kind] = parsed.build;
  }
  return minimum;
}

/** A client that names no valid build is never refused. */
export function clientUpdateRequired(
  header: string | null | undefined,
  minimum: MinimumClientBuilds,
): boolean {
  const client = parseClientBuild(header);
  return client !== null && compareBuilds(client.build, minimum[client.kind]) === -1;
}

export function isClientUpdateRequiredError(error: unknown): boolean {
  if (typeof error !== "object" || error === null) return false;
  const { code, status }: { code?: unknown; status?: unknown } = error;
  return code === CLIENT_UPDATE_REQUIRED || status === CLIENT_UPDATE_REQUIRED_STATUS;
}
