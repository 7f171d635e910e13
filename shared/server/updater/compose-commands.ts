/*
 * Builds `docker compose` command lines as data and doesn't run them. The pull, up and ps builders
 * all go through one function that checks the project name and puts the project and file options
 * before the subcommand, so they address the same project for the same target.
 */
import type { Environment } from "../environment.ts";
import type { Command } from "./update-step.ts";

export const DEFAULT_COMPOSE_PROJECT_NAME = "tovela-prod";
export const COMPOSE_PROJECT_NAME_ENV = "COMPOSE_PROJECT_NAME";
export const COMPOSE_PROJECT_NAME_OVERRIDE_ENV = "TOVELA_COMPOSE_PROJECT_NAME";

/** Not the updater itself, which has to outlive the update. */
export const RECREATED_SERVICES: readonly string[] = ["api", "worker", "web"];

export interface ComposeTarget {
  projectName?: string | null;
  composeFiles: readonly string[];
  envFiles?: readonly string[];
  services?: readonly string[];
}

/**
 * Allows 1 to 64 characters, the first a letter or digit. A leading dash, which would read as an
 * option, can't pass.
 */
export function isValidComposeProjectName(name: string): boolean {
  return /^[A-Za-z0-9][\w-]{0,63}$/.test(name);
}

function usableProjectName(name: string): string {
  if (isValidComposeProjectName(name)) return name;
  throw new Error(`Refusing an unusable Compose project name: ${name}`);
}

export function resolveComposeProjectName(env: Environment): string {
  // It is `||` rather than `??`, so a variable that is blank after trimming falls through to the
  // next name and then to the default.
  const name =
    env[COMPOSE_PROJECT_NAME_ENV]?.trim() || env[COMPOSE_PROJECT_NAME_OVERRIDE_ENV]?.trim();
  return usableProjectName(name || DEFAULT_COMPOSE_PROJECT_NAME);
}

function compose(target: ComposeTarget, args: readonly string[]): Command {
  const { projectName, composeFiles, envFiles = [] } = target;
  // Null or undefined gives the default here, but an empty name is refused.
  const project = usableProjectName(projectName ?? DEFAULT_COMPOSE_PROJECT_NAME);
  if (composeFiles.length === 0) throw new Error("Refusing a Compose target with no Compose file.");
  const files = [
    ...envFiles.flatMap((path) => ["--env-file", path]),
    ...composeFiles.flatMap((path) => ["--file", path]),
  ];
  return { command: "docker", args: ["compose", "-p", project, ...files, ...args] };
}

function defaultServices({ services = [] }: ComposeTarget): readonly string[] {
  return services.length > 0 ? services : RECREATED_SERVICES;
}

export function composePullArgv(
  target: ComposeTarget,
  services = defaultServices(target),
): Command {
  return compose(target, ["pull", ...services]);
}

export function composeUpArgv(
  target: ComposeTarget,
  options: { build?: boolean; services?: readonly string[] } = {},
): Command {
  const { build, services = defaultServices(target) } = options;
  // `up` never pulls, so the images must be there from a pull before it or be built by it. It
  // waits at most 300 seconds for the services.
  const up = ["up", "--detach", "--wait", "--wait-timeout", "300", "--pull", "never"];
  return compose(target, [...up, build ? "--build" : "--no-build", ...services]);
}

export function composePsArgv(target: ComposeTarget): Command {
  return compose(target, ["ps", "--format", "json"]);
}
