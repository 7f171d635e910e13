import type { AiDataUse } from "./ai-consent.ts";

/** The version of the texts below. */
export const AI_DISCLOSURE_VERSION = "2026-09-14";

export const AI_DATA_DISCLOSURES: Record<AiDataUse, string> = {
  model:
    "Messages, chat history, bot instructions, memories, attachments, screenshots and connected-app content are sent to run your bots, including routines.",
  voice:
    "Your recordings are sent for transcription, and text you play is sent to generate speech.",
  memory:
    "Conversation summaries, memories, searches and bot and Space IDs are sent to store and recall context.",
};

/** With this message a call fails when the user declines. */
export const AI_CONSENT_REQUIRED = "Review AI data sharing in Account settings before continuing.";
