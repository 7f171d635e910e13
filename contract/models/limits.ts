/** Limits of a model, and what a user types for them. */

export const DEFAULT_MODEL_MAX_TOKENS = 4096;
export const MAX_MODEL_MAX_TOKENS = 131_072;
export const DEFAULT_MODEL_CONTEXT_WINDOW = 262_144;
export const MAX_MODEL_CONTEXT_WINDOW = 2_147_483_647;
export const MAX_MODEL_IMAGES_PER_PROMPT = 1000;

function wholeNumber(text: string, max: number): number | undefined {
  const number = Number(text);
  return Number.isInteger(number) && number >= 1 && number <= max ? number : undefined;
}

export function parseModelMaxTokens(text: string): number | undefined {
  return wholeNumber(text, MAX_MODEL_MAX_TOKENS);
}

export function parseModelContextWindow(text: string): number | undefined {
  return wholeNumber(text, MAX_MODEL_CONTEXT_WINDOW);
}

export function parseModelMaxImagesPerPrompt(
  text: string,
  supportsImages = true,
): number | undefined {
  return supportsImages ? wholeNumber(text, MAX_MODEL_IMAGES_PER_PROMPT) : undefined;
}

/** An output limit as large as the context window would leave nothing for the prompt. */
export function modelOutputLeavesInputRoom(
  maxTokens?: number | null,
  contextWindow?: number,
): boolean {
  return maxTokens == null || contextWindow == null || maxTokens < contextWindow;
}

/** Some stored ids are the texts of missing values. */
export function usableModelId(value: unknown): string | null {
  const id = typeof value === "string" ? value.trim() : "";
  return id === "" || id === "null" || id === "undefined" ? null : id;
}
