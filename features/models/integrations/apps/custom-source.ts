import { PRESET_SERVER_NAME } from "#i18n/field-examples.ts";

/** "zododoze" and "preset" are two outside MCP services, which always take a token. */
export type SourceKind = "mcp" | "api" | "graphql" | "zododoze" | "preset";

/** A server recognises the preset tool server by this key. */
const PRESET_KEY = "toolquay";
const PRESET_ADDRESS = "https://toolquay.example/mcp";

export interface SourceDraft {
  kind: SourceKind;
  name: string;
  address: string;
  token: string;
  isBearer: boolean;
}

const kinds = {
  mcp: { kind: "mcp", name: "Custom connector", config: { preset: "custom" } },
  api: { kind: "api", name: "Custom connector", config: { openApi: true } },
  graphql: { kind: "graphql", name: "GraphQL", config: {} },
  zododoze: { kind: "mcp", name: "Zododoze", config: { preset: "custom" } },
  preset: { kind: "mcp", name: PRESET_SERVER_NAME, config: { preset: PRESET_KEY } },
} as const;

/** Takes the route's parameter as it comes. */
export const isSourceKind = (kind: unknown): kind is SourceKind =>
  typeof kind === "string" && Object.hasOwn(kinds, kind);

export const isNamedService = (kind: SourceKind) => kind === "zododoze" || kind === "preset";

export const newSourceDraft = (kind: SourceKind): SourceDraft => ({
  kind,
  name: isNamedService(kind) ? kinds[kind].name : "",
  address: kind === "preset" ? PRESET_ADDRESS : "",
  token: "",
  isBearer: isNamedService(kind),
});

/** The input of "capabilities/install". A token whose field has been hidden again is not sent. */
export function sourceInstallInput(draft: SourceDraft) {
  const { kind, name, config } = kinds[draft.kind];
  const credential = draft.isBearer ? draft.token.trim() : "";
  return {
    kind,
    name: draft.name.trim() || name,
    source: draft.address.trim(),
    ...(credential && { credential }),
    config: { ...config, auth: { type: draft.isBearer ? "bearer" : "none" } },
  };
}
