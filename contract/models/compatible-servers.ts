/*
 * Turns a typed server address into one normal form, and decides from that form whether it is the
 * hosted Ollama server or the one already saved. Normalizing throws a message fit for a form,
 * while the comparisons go through a wrapper that takes a refused address as no match. Apart from
 * addresses, it picks the connection that serves a model.
 */
import { absoluteUrl } from "../addresses/urls.ts";

/** Servers that the user names by their address and that speak the OpenAI-compatible interface. */

export const OLLAMA_CLOUD_BASE_URL = "https://ollama.com/v1";
export const OPENAI_COMPATIBLE_BASE_URL_HINT =
  "Paste the OpenAI-compatible address from your server. Velmorix adds /v1 if needed.";

export function normalizeOpenAiCompatibleBaseUrl(text: string): string {
  const url = absoluteUrl(text.trim());
  if (!url) throw new Error("Base URL must be an absolute HTTP(S) URL");
  if (!/^https?:$/.test(url.protocol)) throw new Error("Base URL must use http or https");
  if (url.username !== "" || url.password !== "") {
    throw new Error("Base URL must not contain credentials");
  }
  // The lookbehind lets a match start only at the first slash of a run, so a long run inside the
  // path isn't scanned again from each of its slashes. "/api//" becomes "/api" and "/" becomes "".
  const path = url.pathname.replace(/(?<!\/)\/+$/, "");
  // A version anywhere in the path counts, as in /openai/v1beta/models. Case matters: /V1 still
  // gets /v1 added.
  const hasVersion = path.split("/").some((segment) => /^v\d+[a-z]*$/.test(segment));
  return `${url.origin}${path}${hasVersion ? "" : "/v1"}`;
}

function normalizedOrNothing(text: string): string | undefined {
  try {
    return normalizeOpenAiCompatibleBaseUrl(text);
  } catch {
    return undefined;
  }
}

export function isOllamaCloudBaseUrl(text?: string): boolean {
  return normalizedOrNothing(text ?? "") === OLLAMA_CLOUD_BASE_URL;
}

/**
 * Only the typed address is normalized, so the saved one must already be in normal form. Without
 * the check on `saved`, a refused address would equal a missing one.
 */
export function savedCompatibleEndpointMatches(typed: string, saved?: string): boolean {
  return Boolean(saved) && normalizedOrNothing(typed) === saved;
}

export function compatibleConnectionName(baseUrl: string | undefined, name: string): string {
  return isOllamaCloudBaseUrl(baseUrl) ? "Ollama Cloud" : name;
}

export function openAiCompatibleConnectReady(form: {
  baseUrl: string;
  modelId: string;
  apiKey?: string | undefined;
}): boolean {
  const needed = [form.baseUrl, form.modelId];
  if (isOllamaCloudBaseUrl(form.baseUrl)) needed.push(form.apiKey ?? "");
  return needed.every((text) => text.trim() !== "");
}

export function openAiCompatibleProbeSuccessMessage(modelCount = 0): string {
  if (modelCount === 0) return "Server found. Enter a model name.";
  return `Found ${modelCount} model${modelCount === 1 ? "" : "s"}.`;
}

export interface CompatibleModelCandidate {
  defaultModel?: string | undefined;
  enabledModelIds?: readonly string[] | undefined;
}

/** The connection that serves the model. One that lists no models may serve any. */
export function selectCompatibleModelCredential<Candidate extends CompatibleModelCandidate>(
  preferred: Candidate,
  candidates: readonly Candidate[],
  modelId: string,
): Candidate | undefined {
  const lists = (candidate: Candidate) => candidate.enabledModelIds?.includes(modelId) === true;
  if (preferred.defaultModel === modelId || lists(preferred)) return preferred;
  // An empty list is still a list: a preferred connection with [] isn't the fallback.
  return candidates.find(lists) ?? (preferred.enabledModelIds ? undefined : preferred);
}
