import { z } from "zod";
import { Id } from "../primitives.ts";

/** The user's address on a chat app, and the bot that answers there. */
export const MessagingLinkedIdentitySchema = z.object({
  id: Id,
  provider: z.string(),
  address: z.string(),
  botId: Id,
  botName: z.string(),
});
export type MessagingLinkedIdentity = z.infer<typeof MessagingLinkedIdentitySchema>;

export const MessagingStatusSchema = z.object({
  enabled: z.boolean(),
  /** The chat apps with which a bot can be linked by a code. */
  providers: z.array(z.string()),
  /** By chat app: where the user sends that code. */
  addresses: z.record(z.string(), z.string()).optional(),
  openSignup: z.boolean(),
  identities: z.array(MessagingLinkedIdentitySchema),
});
export type MessagingStatus = z.infer<typeof MessagingStatusSchema>;

/** The service, installed into a workspace of a chat app. */
export const MessagingInstallationSummarySchema = z.object({
  id: Id,
  provider: z.string(),
  workspaceName: z.string(),
  botId: Id,
  botName: z.string().optional(),
});
export type MessagingInstallationSummary = z.infer<typeof MessagingInstallationSummarySchema>;

export const MessagingInstallationsStatusSchema = z.object({
  available: z.boolean(),
  /** The user may also link their own direct messages in an installed workspace. */
  personalLinkAvailable: z.boolean().optional(),
  installations: z.array(MessagingInstallationSummarySchema),
});
export type MessagingInstallationsStatus = z.infer<typeof MessagingInstallationsStatusSchema>;

/** A bot in a channel of a chat app. */
export const MessagingChannelMembershipSchema = z.object({
  id: Id,
  channelId: Id,
  identityId: Id,
  provider: z.string(),
  name: z.string().nullable(),
  /** "invited" waits for the user's answer. */
  status: z.enum(["invited", "approved", "declined", "left"]),
  memberCount: z.int().min(0),
});
export type MessagingChannelMembership = z.infer<typeof MessagingChannelMembershipSchema>;

/** Through this one of the user's bots and another owner's bot write to each other. */
export const MessagingAgentConnectionSchema = z.object({
  id: Id,
  peerBotName: z.string(),
  peerOwnerLabel: z.string(),
  status: z.enum(["pending", "approved", "declined", "revoked"]),
  /** The other side asked for it, so that a pending one waits for the user's answer. */
  incoming: z.boolean(),
});
export type MessagingAgentConnection = z.infer<typeof MessagingAgentConnectionSchema>;
