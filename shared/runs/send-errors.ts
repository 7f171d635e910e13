import { isRecord } from "#contract/record.ts";

/** Known by its English words, also once the client has shown it: so it must stay untranslated. */
export const MODEL_REQUIRED_SEND_ERROR = "Connect a model to start a run.";
export const QUESTION_ANSWERED_ERROR = "This question was already answered.";

/** The server turned a message down because there is no model to answer it. */
export function isModelRequiredSendError(error: unknown): boolean {
  const message = isRecord(error) ? error.message : error;
  return typeof message === "string" && message.trim() === MODEL_REQUIRED_SEND_ERROR;
}

/** The model can't read the images of a message: the user decides whether to send them as files. */
export function isImageInputConfirmation(error: unknown): boolean {
  if (!isRecord(error) || error.status !== 409 || !isRecord(error.data)) return false;
  return error.data.reason === "model_image_input_unsupported";
}
