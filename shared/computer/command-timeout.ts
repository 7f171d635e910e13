export const DEFAULT_SANDBOX_COMMAND_TIMEOUT_MS = 300_000;
export const MAX_SANDBOX_COMMAND_TIMEOUT_MS = 3_600_000;

const valid = (timeout: number | undefined) =>
  timeout !== undefined &&
  Number.isSafeInteger(timeout) &&
  timeout > 0 &&
  timeout <= MAX_SANDBOX_COMMAND_TIMEOUT_MS
    ? timeout
    : undefined;

/** How long a command may run in a bot's computer on this deployment. */
export function sandboxCommandTimeoutMs(
  environment: Record<string, string | undefined> = process.env,
): number {
  const setting = Number(environment["SANDBOX_COMMAND_TIMEOUT_MS"]);
  return valid(setting) ?? DEFAULT_SANDBOX_COMMAND_TIMEOUT_MS;
}

/** Without a fallback, the deployment's setting is the fallback. */
export function boundedSandboxCommandTimeoutMs(requested?: number, fallback?: number): number {
  return (
    valid(requested) ??
    valid(fallback ?? sandboxCommandTimeoutMs()) ??
    DEFAULT_SANDBOX_COMMAND_TIMEOUT_MS
  );
}
