import { z } from "zod";
import { Id } from "../primitives.ts";
import { TEAM_CHAT_RULES_MAX_LENGTH } from "../text-limits.ts";

/**
 * What a bot does with the messages of an app that posts into a conversation: pass over them, take
 * them together every few hours, always act on them, or treat them like a person's.
 */
export const AutomatedSenderPolicyModeSchema = z.enum(["ignore", "rollup", "action", "user"]);
export type AutomatedSenderPolicyMode = z.infer<typeof AutomatedSenderPolicyModeSchema>;

export const AutomatedSenderPolicySchema = z
  .object({
    name: z.string().trim().min(1).max(120),
    mode: AutomatedSenderPolicyModeSchema,
    rollupHours: z.int().min(1).max(720).optional(),
  })
  .refine(({ mode, rollupHours }) => mode !== "rollup" || rollupHours !== undefined, {
    path: ["rollupHours"],
    message: "Rollup policies require a frequency",
  });
export type AutomatedSenderPolicy = z.infer<typeof AutomatedSenderPolicySchema>;

/** By the sender's id. A sender without a policy is ignored. */
export const AutomatedSenderPoliciesSchema = z
  .record(z.string().trim().min(1).max(200), AutomatedSenderPolicySchema)
  .refine(
    (policies) => Object.keys(policies).length <= 50,
    "At most 50 automated sender policies are allowed",
  );
export type AutomatedSenderPolicies = z.infer<typeof AutomatedSenderPoliciesSchema>;

export const AutomatedSenderSchema = z.object({
  id: z.string().min(1).max(200),
  name: z.string().min(1).max(120),
});
export type AutomatedSender = z.infer<typeof AutomatedSenderSchema>;

/** How a bot behaves in one conversation; null: as its own settings say. */
export const ExternalConversationPolicySchema = z.object({
  teamChatAmbientEnabled: z.boolean().nullable(),
  teamChatRules: z.string().max(TEAM_CHAT_RULES_MAX_LENGTH).nullable(),
  automatedSenderPolicies: AutomatedSenderPoliciesSchema,
});
export type ExternalConversationPolicy = z.infer<typeof ExternalConversationPolicySchema>;

/** Replaces the whole policy. */
export const UpdateExternalConversationPolicyInput = ExternalConversationPolicySchema.extend({
  externalConversationId: Id,
});
export type UpdateExternalConversationPolicyInput = z.infer<
  typeof UpdateExternalConversationPolicyInput
>;

/** A group chat or channel of an outside chat app in which a bot takes part. */
export const ExternalConversationSchema = z.object({
  id: Id,
  spaceId: Id,
  botId: Id,
  /** The chat app. */
  provider: z.string(),
  displayName: z.string().nullable(),
  participantNames: z.array(z.string()),
  teamChatAmbientEnabled: z.boolean().nullable(),
  teamChatRules: z.string().nullable(),
  automatedSenderPolicies: AutomatedSenderPoliciesSchema,
  /** Those seen in the conversation. */
  automatedSenders: z.array(AutomatedSenderSchema),
  threadId: Id,
  preview: z.string(),
  unread: z.boolean(),
  updatedAt: z.string(),
});
export type ExternalConversation = z.infer<typeof ExternalConversationSchema>;
