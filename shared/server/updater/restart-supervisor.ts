/*
 * Finds out from environment variables what will restart the server, and words the advice for the
 * user accordingly.
 */
import type { Environment } from "../environment.ts";

export const RESTART_SUPERVISOR_ENV = "TOVELA_UPDATE_RESTART_SUPERVISOR";

/** Who starts the server again once it has exited after an update. */
export type RestartSupervisor =
  | { kind: "declared" | "systemd" | "pm2"; label: string }
  | { kind: "none"; label: null };

export function detectRestartSupervisor(env: Environment): RestartSupervisor {
  // A declared name is taken as it is, whatever else is set, and a blank one counts as absent.
  const declared = env[RESTART_SUPERVISOR_ENV]?.trim();
  if (declared) return { kind: "declared", label: declared };
  // Set by systemd for the services it starts. It's asked before the signs of PM2, so with both
  // present systemd is named.
  if (env["INVOCATION_ID"]?.trim()) return { kind: "systemd", label: "systemd" };
  if (env["pm_id"]?.trim() || env["PM2_HOME"]?.trim()) return { kind: "pm2", label: "pm2" };
  return { kind: "none", label: null };
}

export function restartSupervisorAdvice(supervisor: RestartSupervisor): string {
  if (supervisor.kind !== "none") {
    return `Velmorix will exit after updating and ${supervisor.label} will start it on the new code.`;
  }
  return `No process supervisor was detected, so Velmorix will not exit on its own. Restart the API, worker, and web processes yourself, or set ${RESTART_SUPERVISOR_ENV} to the supervisor that restarts them (for example "docker" with restart: unless-stopped, or run under systemd with Restart=always).`;
}
