/*
 * Manages the tool servers a context can see, records which bots may use them, and starts the
 * sign-in at a server. An approval checks the bot and the server before it writes, then settles
 * the bot's cards and saves the assignment. A dismissal only settles the cards. A sign-in goes
 * through the server's current state first and opens a session only if one is needed.
 */
import { ORPCError } from "@orpc/server";
import type { BotMcpServer } from "#contract/tools/mcp-servers.ts";
import { reviseCards } from "../bot-cards.ts";
import { type Context, notFound, ok, type Procedures, type Service } from "../context.ts";
import { authorizationAddress } from "../integrations/authorization-page.ts";
import { toolServers } from "../integrations/tool-servers.ts";

/** Tool servers, the sign-in at them, and the bots that may use them. */
export function mcp(service: Service) {
  const { store, chats } = service;
  const servers = toolServers(store);
  const assignments = store.table<BotMcpServer>("mcp-assignments");

  // Looks only through the servers listed for this context, so the id of a server outside that
  // list ends as not found, just like an unknown one.
  const findServer = (context: Context, serverId: string) =>
    servers.listFor(context).find(({ id }) => id === serverId) ?? notFound("This server");

  // Returns nothing: its use is to stop the handler when the bot has no chat in the space of the
  // context.
  function checkBot({ space }: Context, botId: string) {
    if (!chats.findThread(space, { botId })) notFound("This bot");
  }

  /** The cards with which the bot has asked for the server say what became of it. */
  const settleCards = (
    context: Context,
    { botId, serverId }: Pick<BotMcpServer, "botId" | "serverId">,
    status: "connected" | "dismissed",
  ) =>
    reviseCards(service, context, botId, (block) => {
      // Only a card that is still pending changes. One that already says "connected" keeps that
      // status if a dismissal for the same server follows.
      const isAsking = block.kind === "mcp_approval" && block.serverId === serverId;
      return isAsking && block.status === "pending" ? { ...block, status } : block;
    });

  return {
    mcp: {
      servers: {
        list: ({ context }) => servers.listFor(context),
        create({ input, context }) {
          const { slug, name, description, enabled, transport, secret } = input;
          // The test reads input.transport and not the destructured copy, because only that
          // narrows the input to the variants that have an endpoint.
          const endpoint = input.transport === "stdio" ? null : input.endpoint;
          const described = { slug, name, description, enabled, transport, endpoint };
          // The secret itself isn't handed on, only whether there was one; an empty string counts
          // as none.
          return servers.add(context, { ...described, hasSecret: Boolean(secret) });
        },
        remove({ input, context }) {
          servers.remove(findServer(context, input.id).id);
          return ok;
        },
      },
      assignments: {
        list({ input, context }) {
          checkBot(context, input.botId);
          const ofBot = assignments.list().filter(({ botId }) => botId === input.botId);
          // An assignment whose server can no longer be found is left out of the answer.
          return ofBot.filter(({ serverId }) => servers.get(serverId) !== undefined);
        },
        approve({ input: { botId, serverId }, context }) {
          checkBot(context, botId);
          findServer(context, serverId);
          settleCards(context, { botId, serverId }, "connected");
          const now = new Date().toISOString();
          const use = { botId, serverId, allowAllTools: true, allowedTools: [] };
          // Built from both ids, so bot "b1" and server "s1" share the one row "b1-s1", and
          // approving the pair again saves under the same id.
          const id = `${botId}-${serverId}`;
          return assignments.save({ id, ...use, createdAt: now, updatedAt: now });
        },
        dismiss({ input, context }) {
          settleCards(context, input, "dismissed");
          return ok;
        },
      },
      oauth: {
        begin({ input, context }) {
          const { id, name, unavailable, oauthStatus, health } = findServer(
            context,
            input.serverId,
          );
          // The order of these checks decides the answer: an unavailable server is refused
          // whatever its sign-in status, and a healthy one needs no authorization. Past all three,
          // a session is begun.
          if (unavailable) throw new ORPCError("MCP_OAUTH_UNAVAILABLE", { status: 409 });
          if (oauthStatus === "connected") return { status: "already_connected" };
          if (health.status === "ok") return { status: "authorization_not_requested" };
          const sessionId = servers.beginSignIn(id);
          const authorizationUrl = authorizationAddress(context.origin, { name, sessionId });
          return { status: "authorization_required", sessionId, authorizationUrl };
        },
      },
    },
    integrationSetup: {
      get: ({ context }) => ({
        canConfigure: false,
        needsSetup: false,
        webUrl: context.origin,
        providers: [{ id: "composio", configured: true }],
      }),
    },
  } satisfies Procedures;
}
