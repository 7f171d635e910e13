import { createTurns } from "../state/turns.ts";

export interface ModelProbeState {
  models: readonly string[];
  /** The address that the models came from. */
  baseUrl: string | null;
  probing: boolean;
}

export const initialModelProbeState: ModelProbeState = {
  models: [],
  baseUrl: null,
  probing: false,
};

interface Probe {
  baseUrl: string;
  apiKey: string;
  request: (input: { baseUrl: string; apiKey?: string }) => Promise<{ models: string[] }>;
  onSuccess: (models: string[]) => void;
  onError: (failure: unknown) => void;
}

/** Asks a compatible server for its models. Only the answer to the latest question counts. */
export function createModelProbe(setState: (state: ModelProbeState) => void) {
  const turns = createTurns();
  return {
    /** Drops the answer that is on its way. The state may still say `probing` until a `reset`. */
    invalidate: turns.cancel,
    reset(): void {
      turns.cancel();
      setState(initialModelProbeState);
    },
    async probe({ request, onSuccess, onError, ...typed }: Probe): Promise<void> {
      const baseUrl = typed.baseUrl.trim();
      const apiKey = typed.apiKey.trim();
      if (baseUrl === "") return;
      const isLatest = turns.begin();
      setState({ ...initialModelProbeState, probing: true });
      try {
        const { models } = await request({ baseUrl, ...(apiKey !== "" && { apiKey }) });
        if (!isLatest()) return;
        setState({ models, baseUrl, probing: false });
        onSuccess(models);
      } catch (failure) {
        if (!isLatest()) return;
        setState(initialModelProbeState);
        onError(failure);
      }
    },
  };
}
