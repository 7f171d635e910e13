import { oc } from "@orpc/contract";
import {
  ExternalConversationPolicySchema,
  UpdateExternalConversationPolicyInput,
} from "../bots/external-conversations.ts";

export const externalConversations = {
  updatePolicy: oc
    .input(UpdateExternalConversationPolicyInput)
    .output(ExternalConversationPolicySchema),
};
