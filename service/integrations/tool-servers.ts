import type { McpServer } from "#contract/tools/mcp-servers.ts";
import { deriveMcpSlug } from "#shared/server/mcp-slug.ts";
import type { Store } from "../store.ts";
import { type AccountItem, accountItems, type ItemOwner, newAccountItem } from "./account-items.ts";

type NewToolServer = Pick<McpServer, "name" | "endpoint"> & Partial<McpServer>;

/**
 * No tool server is ever called. One at "private.example.com" plays a server that wants a sign-in,
 * one at "down.example.com" a server that can't be reached, and any other one works.
 */
export function toolServers(store: Store) {
  const servers = accountItems<McpServer & AccountItem>(store, "mcpServer");
  const signIns = store.table<{ id: string; serverId: string }>("mcp-sign-ins");

  function add(owner: ItemOwner, server: NewToolServer) {
    const host = URL.parse(server.endpoint ?? "")?.hostname;
    const unavailable = host === "down.example.com";
    const status = unavailable ? "error" : host === "private.example.com" ? "unknown" : "ok";
    return servers.save({
      ...newAccountItem(owner),
      slug: deriveMcpSlug(server.name),
      description: "",
      transport: "streamable_http",
      command: null,
      args: [],
      envKeys: [],
      fileKeys: [],
      headerKeys: [],
      hasSecret: false,
      oauthStatus: "none",
      oauthClientId: null,
      unavailable,
      health: { status, message: null, toolCount: null, checkedAt: null },
      enabled: true,
      revision: 1,
      ...server,
    });
  }

  /** Opening the sign-in's page is all that it takes. */
  function finishSignIn(sessionId: string) {
    const server = servers.get(signIns.get(sessionId)?.serverId ?? "");
    if (!server) return;
    servers.save({ ...server, oauthStatus: "connected" });
    signIns.remove(sessionId);
  }

  return {
    ...servers,
    add,
    beginSignIn: (serverId: string) => signIns.save({ id: crypto.randomUUID(), serverId }).id,
    finishSignIn,
  };
}
