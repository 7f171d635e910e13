import { oc } from "@orpc/contract";
import { z } from "zod";
import { Id } from "../primitives.ts";
import { BotMcpServerSchema, McpServerConfigInput, McpServerSchema } from "../tools/mcp-servers.ts";
import { BotTargetInput, Ok } from "./targets.ts";

/** A configuration that is invalid must not be dropped while the secret beside it is saved. */
const UpdateServerInput = z.union([
  z.object({ id: Id, config: McpServerConfigInput }),
  z.object({ id: Id, secret: z.string().min(1).max(16_384), config: z.undefined().optional() }),
]);

const ServerOfBotInput = z.object({ botId: Id, serverId: Id, threadId: Id.optional() });

const ReplaceAssignmentsInput = BotTargetInput.extend({
  assignments: z.array(
    z.object({
      serverId: Id,
      allowAllTools: z.boolean().default(true),
      allowedTools: z.array(z.string().min(1).max(200)).max(500).default([]),
    }),
  ),
});

const OAuthBegun = z.discriminatedUnion("status", [
  z.object({
    status: z.literal("authorization_required"),
    sessionId: Id,
    authorizationUrl: z.url(),
  }),
  z.object({ status: z.literal("already_connected") }),
  z.object({ status: z.literal("authorization_not_requested") }),
]);

const CompleteOAuthInput = z.object({
  sessionId: Id,
  code: z.string().min(1),
  state: z.string().min(1),
});

/** MCP tool servers, the bots that may use them, and the sign-in at those that need one. */
export const mcp = {
  servers: {
    list: oc.output(z.array(McpServerSchema)),
    create: oc.input(McpServerConfigInput).output(McpServerSchema),
    update: oc.input(UpdateServerInput).output(McpServerSchema),
    remove: oc.input(z.object({ id: Id })).output(Ok),
    test: oc.input(z.object({ id: Id })).output(McpServerSchema),
  },
  assignments: {
    list: oc.input(BotTargetInput).output(z.array(BotMcpServerSchema)),
    all: oc.output(z.array(BotMcpServerSchema)),
    approve: oc.input(ServerOfBotInput).output(BotMcpServerSchema),
    dismiss: oc.input(ServerOfBotInput).output(Ok),
    replace: oc.input(ReplaceAssignmentsInput).output(z.array(BotMcpServerSchema)),
  },
  oauth: {
    begin: oc.input(z.object({ serverId: Id, redirectUri: z.url() })).output(OAuthBegun),
    complete: oc.input(CompleteOAuthInput).output(Ok),
    cancel: oc.input(z.object({ sessionId: Id })).output(Ok),
    disconnect: oc.input(z.object({ serverId: Id })).output(Ok),
  },
};
