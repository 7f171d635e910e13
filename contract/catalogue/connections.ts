/*
 * Declares the path of a sign-in: begin returns a connection id and perhaps an address to visit,
 * and complete takes that id until the connection settles. Renaming and revoking use the same id,
 * while tools are looked up by connector and provider.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import { Id } from "../primitives.ts";
import { CONNECTION_LABEL_MAX_LENGTH } from "../text-limits.ts";
import { ConnectionCatalogItemSchema, ConnectionSchema } from "../tools/connections.ts";
import { Ok } from "./targets.ts";

const ConnectionTargetInput = z.object({ connectionId: Id });

/**
 * Both filters may be absent, but the object itself is required.
 */
const CatalogInput = z.object({
  query: z.string().optional(),
  connectorId: z.string().optional(),
});

/**
 * A missing connectorId is filled in here; the tools call has no such default and must name it.
 */
const BeginInput = z.object({
  connectorId: z.string().default("composio"),
  provider: z.string(),
  displayName: z.string(),
});

/**
 * Trimming runs before the length checks: "  Work  " becomes "Work", and a label of spaces alone
 * is refused.
 */
const RenameInput = ConnectionTargetInput.extend({
  displayName: z.string().trim().min(1).max(CONNECTION_LABEL_MAX_LENGTH),
});

/** The user's sign-ins to outside apps. */
export const connections = {
  catalog: oc.input(CatalogInput).output(z.array(ConnectionCatalogItemSchema)),
  list: oc.output(z.array(ConnectionSchema)),
  begin: oc
    .input(BeginInput)
    .output(z.object({ connectionId: Id, authorizationUrl: z.string().nullable() })),
  /** Repeated until the connection is "connected" or "revoked". */
  complete: oc
    .input(ConnectionTargetInput.extend({ code: z.string().optional() }))
    .output(ConnectionSchema),
  rename: oc.input(RenameInput).output(ConnectionSchema),
  revoke: oc.input(ConnectionTargetInput).output(Ok),
  tools: oc
    .input(z.object({ connectorId: z.string(), provider: z.string() }))
    .output(z.array(z.object({ name: z.string(), description: z.string() }))),
};
