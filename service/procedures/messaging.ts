/*
 * Keeps the chat app side of a user in a space: workspace installations, linked accounts, channel
 * memberships and connections to other people's bots. All of that sits in one table row per user
 * and space, which find creates at the first look. Each change reads that row, builds new lists
 * and saves the whole row again. The policy of an external conversation is the exception: it is
 * stored with the chats.
 */
import { randomBytes, randomUUID } from "node:crypto";
import type {
  MessagingAgentConnection,
  MessagingChannelMembership,
  MessagingInstallationSummary,
  MessagingLinkedIdentity,
} from "#contract/bots/messaging.ts";
import { botFor, type Context, notFound, ok, type Procedures, type Service } from "../context.ts";
import { authorizationAddress } from "../integrations/authorization-page.ts";

/**
 * One row of the table. Writers spread the row they have read and replace one list, so the other
 * lists survive only if the row was read just before.
 */
interface Messaging {
  /** A person in a space. */
  id: string;
  /** Nobody sends a code here: an account counts as linked from `linkedAt` on. */
  identities: (MessagingLinkedIdentity & { linkedAt: number })[];
  installations: MessagingInstallationSummary[];
  channels: MessagingChannelMembership[];
  connections: MessagingAgentConnection[];
}

/**
 * In milliseconds: a linked account shows up five seconds after its link was started.
 */
const linkDelay = 5000;
/**
 * In milliseconds as well: 10 * 60,000 is 600,000, or ten minutes.
 */
const codeLifetime = 10 * 60_000;
/**
 * The keys double as the list of providers that status reports, so a new entry here appears in
 * both.
 */
const addresses = { telegram: "@example_bot" };

/** Outside chat apps: workspaces, linked accounts, channels and other people's bots. */
export function messaging(service: Service) {
  const { store, chats } = service;
  const table = store.table<Messaging>("messaging");

  // Reading can write: the first call saves a row with the sample requests. It has to be saved at
  // once, since their ids are random and a later answer must find the same ones.
  function find({ user, space }: Context): Messaging {
    const id = `${user.id}/${space.id}`;
    return table.get(id) ?? table.save({ id, identities: [], installations: [], ...requests() });
  }

  /** The bot that answers there: without an id, the first one. */
  function answering(context: Context, botId = chats.inSpace(context.space.id).bots[0]?.id) {
    const { id, name } = botFor(service, context, botId ?? "");
    return { botId: id, botName: name };
  }

  // An unknown id stops in entryOf, before the save. The new status replaces the former one
  // whatever that was, so an approved channel can still become "left".
  function setChannel(context: Context, id: string, status: MessagingChannelMembership["status"]) {
    const own = find(context);
    const changed = { ...entryOf(own.channels, id), status };
    table.save({ ...own, channels: replaced(own.channels, changed) });
    return changed;
  }

  // Works as setChannel does, on the list of connections.
  function setConnection(context: Context, id: string, status: MessagingAgentConnection["status"]) {
    const own = find(context);
    const changed = { ...entryOf(own.connections, id), status };
    table.save({ ...own, connections: replaced(own.connections, changed) });
    return changed;
  }

  return {
    messaging: {
      // An account that was linked at time 0 is missing here until 5,000 ms have passed. No timer
      // runs; the filter compares the times at each request.
      status: ({ context }) => ({
        enabled: true,
        providers: Object.keys(addresses),
        addresses,
        openSignup: false,
        identities: find(context).identities.filter(({ linkedAt }) => linkedAt <= Date.now()),
      }),
      installations: {
        list: ({ context }) => ({ available: true, installations: find(context).installations }),
        start({ input, context }) {
          const own = find(context);
          // Counts on from the present number of installations: with two in the list, the next is
          // "Example workspace 3".
          const workspaceName = `Example workspace ${own.installations.length + 1}`;
          const bot = answering(context, input.botId);
          const added = { id: randomUUID(), provider: "slack", workspaceName, ...bot };
          // The installation is stored before the address goes out, so it is listed even if nobody
          // opens that page.
          table.save({ ...own, installations: [...own.installations, added] });
          return { url: authorizationAddress(context.origin, { name: "Slack" }) };
        },
        remove({ input, context }) {
          const own = find(context);
          table.save({ ...own, installations: without(own.installations, input.id) });
          return ok;
        },
      },
      link: {
        start({ input, context }) {
          const own = find(context);
          const identity = {
            id: randomUUID(),
            provider: "telegram",
            address: `@visitor${own.identities.length + 1}`,
            ...answering(context, input.botId),
            linkedAt: Date.now() + linkDelay,
          };
          // Keeps only accounts whose delay is over. One still waiting is dropped when another
          // link starts, so at most one waits at a time.
          const linked = own.identities.filter(({ linkedAt }) => linkedAt <= Date.now());
          table.save({ ...own, identities: [...linked, identity] });
          // Four random bytes make eight hexadecimal characters. The code isn't stored, and the
          // account becomes linked by the passing of time alone.
          return {
            code: randomBytes(4).toString("hex").toUpperCase(),
            expiresAt: new Date(Date.now() + codeLifetime).toISOString(),
          };
        },
      },
      identities: {
        unlink({ input, context }) {
          const own = find(context);
          table.save({ ...own, identities: without(own.identities, input.identityId) });
          return ok;
        },
      },
      channels: {
        list: ({ context }) => find(context).channels,
        respond: ({ input, context }) =>
          setChannel(context, input.membershipId, input.accept ? "approved" : "declined"),
        leave({ input, context }) {
          setChannel(context, input.membershipId, "left");
          return ok;
        },
      },
      connections: {
        list: ({ context }) => find(context).connections,
        respond: ({ input, context }) =>
          setConnection(context, input.connectionId, input.accept ? "approved" : "declined"),
        revoke({ input, context }) {
          setConnection(context, input.connectionId, "revoked");
          return ok;
        },
      },
    },
    externalConversations: {
      updatePolicy({ input: { externalConversationId, ...policy }, context }) {
        const conversation = chats.externalConversations.get(externalConversationId);
        // This covers a missing conversation too: its spaceId reads as undefined, which differs
        // from the id of the space.
        if (conversation?.spaceId !== context.space.id) return notFound("This conversation");
        return chats.externalConversations.save({ ...conversation, ...policy });
      },
    },
  } satisfies Procedures;
}

/** What waits for an answer when somebody first looks. */
const requests = (): Pick<Messaging, "channels" | "connections"> => ({
  channels: [
    {
      id: randomUUID(),
      channelId: randomUUID(),
      identityId: randomUUID(),
      provider: "telegram",
      name: "Book club",
      status: "invited",
      memberCount: 7,
    },
  ],
  connections: [
    {
      id: randomUUID(),
      peerBotName: "Juno",
      peerOwnerLabel: "Sam",
      status: "pending",
      incoming: true,
    },
  ],
});

/**
 * Returns the very object from the list, not a copy, which the identity search in without relies
 * on.
 */
const entryOf = <Entry extends { id: string }>(list: Entry[], id: string) =>
  list.find((entry) => entry.id === id) ?? notFound("This entry");

/**
 * The entry keeps its place in the list. An id that isn't in the list would change nothing, so
 * callers get the entry from entryOf first.
 */
const replaced = <Entry extends { id: string }>(list: Entry[], changed: Entry) =>
  list.map((entry) => (entry.id === changed.id ? changed : entry));

/**
 * entryOf has to stop an unknown id here: indexOf would give -1 for it, and toSpliced would then
 * take out the last entry. The list passed in stays as it was.
 */
const without = <Entry extends { id: string }>(list: Entry[], id: string) =>
  list.toSpliced(list.indexOf(entryOf(list, id)), 1);
