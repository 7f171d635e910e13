import { oc } from "@orpc/contract";
import { z } from "zod";
import {
  MessagingAgentConnectionSchema,
  MessagingChannelMembershipSchema,
  MessagingInstallationsStatusSchema,
  MessagingLinkedIdentitySchema,
  MessagingStatusSchema,
} from "../bots/messaging.ts";
import { Id } from "../primitives.ts";
import { BotTargetInput, Ok } from "./targets.ts";

const IdentityInput = z.object({ identityId: Id });
const MembershipInput = z.object({ membershipId: Id });
const ConnectionInput = z.object({ connectionId: Id });
const accept = z.boolean();

/** The bots in outside chat apps. */
export const messaging = {
  installations: {
    list: oc.output(MessagingInstallationsStatusSchema),
    start: oc.input(z.object({ botId: Id.optional() })).output(z.object({ url: z.string() })),
    remove: oc.input(z.object({ id: Id })).output(Ok),
  },
  status: oc.output(MessagingStatusSchema),
  link: {
    start: oc.input(BotTargetInput).output(z.object({ code: z.string(), expiresAt: z.string() })),
  },
  identities: {
    setBot: oc.input(IdentityInput.extend({ botId: Id })).output(MessagingLinkedIdentitySchema),
    unlink: oc.input(IdentityInput).output(Ok),
  },
  channels: {
    list: oc.output(z.array(MessagingChannelMembershipSchema)),
    respond: oc.input(MembershipInput.extend({ accept })).output(MessagingChannelMembershipSchema),
    leave: oc.input(MembershipInput).output(Ok),
  },
  connections: {
    list: oc.output(z.array(MessagingAgentConnectionSchema)),
    respond: oc.input(ConnectionInput.extend({ accept })).output(MessagingAgentConnectionSchema),
    revoke: oc.input(ConnectionInput).output(Ok),
  },
};
