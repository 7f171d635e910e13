/*
 * Decides which tool servers can be imported and describes each by a fixed set of fields. Every
 * server first goes through `mcpServerImportable`, which tests names, address and command line
 * against narrow patterns. One that fails keeps its place in the result, but only as `skipped`.
 */
import { isRecord, type JsonObject } from "#contract/record.ts";
import { listOf, mapFields, recordOf, textOf } from "../fields.ts";

const bareCommand = /^[A-Za-z0-9][\w.-]*$/;
const option = /^--?[A-Za-z][A-Za-z0-9-]*$/;
/**
 * Matches anywhere in a word and in any case, so "--author" is refused too, because it contains
 * "auth".
 */
const secretWord = /key|token|secret|pass|auth|header|credential|bearer|cookie|sig/i;
const packageName = /^(?:@[A-Za-z0-9][\w.-]*\/)?[A-Za-z0-9][\w.-]*(?:@[\w.^~*-]+)?$/;
const filePath = /^(?:~|\.{1,2})?\/?[\w.-]+(?:\/[\w.-]+)*\/?$/;

/**
 * The projection blanks values but keeps names, so a name that could itself carry a secret, such
 * as "Bearer abc", has to fail. A missing field passes; null doesn't.
 */
function hasPlainNames(values: unknown): boolean {
  if (values === undefined) return true;
  return isRecord(values) && Object.keys(values).every((name) => /^[A-Za-z_][\w-]*$/.test(name));
}

function isHarmlessArgument(argument: unknown): boolean {
  if (typeof argument !== "string") return false;
  // "--api-key" has the shape of a file's path too, and must not pass as one.
  if (argument.startsWith("-")) return option.test(argument) && !secretWord.test(argument);
  return packageName.test(argument) || filePath.test(argument);
}

function isHarmlessAddress(url: string): boolean {
  // A query, a fragment or a user name can each carry a credential. `canParse` comes first because
  // `new URL` throws on a malformed address.
  if (/[?#@]/.test(url) || !URL.canParse(url)) return false;
  return ["https:", "http:"].includes(new URL(url).protocol);
}

/** Whether a tool server's address or command line is free of the places where secrets hide. */
export function mcpServerImportable(server: JsonObject): boolean {
  const { headers, env, url, command, args = [] } = server;
  if (!hasPlainNames(headers) || !hasPlainNames(env)) return false;
  if (typeof url === "string" && url !== "") return isHarmlessAddress(url);
  if (!bareCommand.test(textOf(command) ?? "")) return false;
  // One refused argument refuses the whole server: in "--api-key abc" the second word alone would
  // pass as a package name.
  return Array.isArray(args) && args.every(isHarmlessArgument);
}

const textsOf = (list: unknown) => listOf(list).filter((item) => typeof item === "string");

/**
 * Entries that aren't strings are dropped: `include: [a, 1]` gives ["a"], and a missing `exclude`
 * gives an empty list.
 */
function toolFilter(filter: unknown) {
  if (!isRecord(filter)) return undefined;
  return { include: textsOf(filter["include"]), exclude: textsOf(filter["exclude"]) };
}

/** Of headers, variables, sign-in, certificates and folders it tells only that they are there. */
function projectMcpServer(value: unknown): JsonObject {
  const server = recordOf(value);
  if (!mcpServerImportable(server)) return { skipped: true };
  const { url, transport, type, command, args, enabled, cwd, headers, env } = server;
  // Gives true or undefined, never false, so that an absent field vanishes when the projection is
  // written out.
  const has = (...fields: string[]) => fields.some((field) => field in server) || undefined;
  return {
    url: textOf(url),
    transport: textOf(transport),
    type: textOf(type),
    command: textOf(command),
    args: Array.isArray(args) ? args : undefined,
    enabled: typeof enabled === "boolean" ? enabled : undefined,
    toolFilter: toolFilter(server["toolFilter"]),
    tools: toolFilter(server["tools"]),
    auth: has("oauth", "auth"),
    tls: has("tls", "cert", "clientCert"),
    $include: has("$include"),
    cwd: cwd === "" ? undefined : has("cwd"),
    headers: mapFields(headers, () => ""),
    env: mapFields(env, () => ""),
  };
}

export function projectMcpServers(servers: unknown): JsonObject {
  return mapFields(servers, projectMcpServer);
}
