/** One provider has two ids; stored choices and connections may carry either. */
const AZURE = "azure";
const AZURE_ALIAS = "azure-openai-responses";

export function canonicalPiProviderId(provider: string): string {
  return provider === AZURE_ALIAS ? AZURE : provider;
}

export function storedPiProviderIds(provider: string): string[] {
  return canonicalPiProviderId(provider) === AZURE ? [AZURE, AZURE_ALIAS] : [provider];
}

export const MODEL_KEY_REJECTED_ERROR = "API key was rejected by the provider.";
export const MODEL_KEY_FORMAT_ERROR = "That doesn't look like an API key. Paste only the key.";

/** Other characters can't stand in the header that carries the key. */
export function assertHeaderSafeApiKey(key?: string): void {
  if (key && !/^[!-~]+$/.test(key)) throw new Error(MODEL_KEY_FORMAT_ERROR);
}
