/*
 * Lists example apps and keeps the accounts that a person connects to them. A sign-in starts with
 * begin, which stores a row, and the client then calls complete repeatedly until the status is no
 * longer "pending". Rows are kept per user and space, and the calls that read or change one go
 * through listOwn. Once an app is connected, appConnected updates the cards in the chat that asked
 * for it.
 */
import { randomUUID } from "node:crypto";
import type { Connection } from "#contract/tools/connections.ts";
import { connectedAppBlocks, matchesAppConnection } from "#shared/tools/app-connections.ts";
import { type Context, notFound, ok, type Procedures, type Service } from "../context.ts";
import { authorizationAddress } from "../integrations/authorization-page.ts";
import { CONNECTOR_ID, exampleApps, exampleTools } from "../integrations/example-apps.ts";

interface ConnectionRow extends Connection {
  owner: string;
  /** How often the client has asked whether the sign-in is done. */
  polls: number;
}

/** A sign-in takes as long as this many answers "pending". */
const PENDING_POLLS = 2;

/**
 * The same person in two spaces has two separate sets of connections.
 */
const ownerOf = ({ user, space }: Context) => `${user.id}/${space.id}`;

/**
 * Both the connector and the app must match, so a known app under another connector is not found.
 */
const findApp = ({ connectorId, provider }: { connectorId: string; provider: string }) =>
  exampleApps.find(({ slug }) => connectorId === CONNECTOR_ID && slug === provider) ??
  notFound("This app");

/** The catalogue of apps, and a person's accounts at them in one space. */
export function connections({ store, chats, threads }: Service) {
  const table = store.table<ConnectionRow>("connections");
  const listOwn = (context: Context) =>
    table.list().filter(({ owner }) => owner === ownerOf(context));
  const find = (context: Context, { connectionId }: { connectionId: string }) =>
    listOwn(context).find(({ id }) => id === connectionId) ?? notFound("This connection");

  return {
    connections: {
      catalog({ input: { query = "", connectorId = CONNECTOR_ID }, context }) {
        // Only finished sign-ins count, so a pending or revoked account leaves the app shown as
        // not connected.
        const accounts = listOwn(context).filter(({ status }) => status === "connected");
        // Another connector gets an empty catalogue and not an error. The app's signIn isn't sent
        // as such, only as noAuth.
        return (connectorId === CONNECTOR_ID ? exampleApps : [])
          .filter(({ name }) => name.toLowerCase().includes(query.trim().toLowerCase()))
          .map(({ signIn, ...app }) => ({
            ...app,
            connectorId,
            connected: accounts.some(({ provider }) => provider === app.slug),
            noAuth: signIn === "none",
          }));
      },
      list: ({ context }) => listOwn(context),
      begin({ input, context }) {
        const { name, signIn } = findApp(input);
        // An app without a sign-in is connected at once and gets no page to visit, so complete has
        // nothing left to do for it.
        const { id } = table.save({
          ...input,
          id: randomUUID(),
          owner: ownerOf(context),
          status: signIn === "none" ? "connected" : "pending",
          polls: 0,
          capabilities: [],
          createdAt: new Date().toISOString(),
        });
        const page = signIn === "none" ? null : authorizationAddress(context.origin, { name });
        return { connectionId: id, authorizationUrl: page };
      },
      complete({ input, context }) {
        const row = find(context, input);
        if (row.status !== "pending") return row;
        // The first two calls raise polls from 0 to 1 and then to 2 and still answer "pending";
        // the third one settles the status. A settled row is returned above without being touched,
        // so further calls change nothing.
        if (row.polls < PENDING_POLLS) return table.save({ ...row, polls: row.polls + 1 });
        // The app decides how its sign-in ends, and a refusal is stored as "revoked".
        const isRefused = findApp(row).signIn === "refused";
        return table.save({ ...row, status: isRefused ? "revoked" : "connected" });
      },
      rename: ({ input, context }) =>
        table.save({ ...find(context, input), displayName: input.displayName }),
      revoke({ input, context }) {
        // The row stays in the list with its new status.
        table.save({ ...find(context, input), status: "revoked" });
        return ok;
      },
      tools: ({ input }) => exampleTools(findApp(input)),
    },
    onboarding: {
      /** The cards that asked for the app say that it is connected. */
      appConnected({ input: { botId, threadId, connectorId, provider }, context }) {
        // A threadId is looked up without regard to the space, which is why the space is compared
        // afterwards.
        const found = threadId
          ? chats.findThreadOfRun({ threadId })
          : chats.findThread(context.space, { botId });
        const thread = found?.spaceId === context.space.id ? found : notFound("This chat");
        for (const message of threads.messagesOf(thread.id)) {
          // Messages whose cards are already connected are skipped, so calling this twice doesn't
          // revise them again.
          const isAsking = message.blocks.some(
            (block) =>
              matchesAppConnection(block, connectorId, provider) && block.status !== "connected",
          );
          if (!isAsking) continue;
          threads.revise(
            thread,
            message,
            connectedAppBlocks(message.blocks, connectorId, provider),
          );
        }
        return ok;
      },
    },
  } satisfies Procedures;
}
