import { requireOptionalNativeModule } from "expo";
import type { ExpoSpeechRecognitionModule } from "expo-speech-recognition";

/** The events and error codes are those of the Web Speech API. */
export interface RecognitionHandlers {
  start(): void;
  result(transcript: string, isFinal: boolean): void;
  end(): void;
  error(code: string): void;
}

export interface RecognitionEngine {
  isAvailable(): boolean;
  requestPermission(): Promise<boolean>;
  start(options: { lang: string; continuous: boolean; interimResults: boolean }): void;
  /** Is always followed by an "end", also when nothing runs. */
  abort(): void;
  /** Returns the function that unsubscribes. */
  subscribe(handlers: Partial<RecognitionHandlers>): () => void;
}

/** Null in a build without the native module, where importing the library itself would throw. */
export function recognitionEngine(): RecognitionEngine | null {
  const native =
    requireOptionalNativeModule<typeof ExpoSpeechRecognitionModule>("ExpoSpeechRecognition");
  if (!native) return null;
  return {
    isAvailable: () => native.isRecognitionAvailable(),
    requestPermission: async () => (await native.requestPermissionsAsync()).granted,
    start: (options) => native.start(options),
    abort: () => native.abort(),
    subscribe(handlers) {
      const subscriptions = [
        native.addListener("start", () => handlers.start?.()),
        native.addListener("result", ({ results, isFinal }) =>
          handlers.result?.(results[0]?.transcript ?? "", isFinal),
        ),
        native.addListener("end", () => handlers.end?.()),
        native.addListener("error", ({ error }) => handlers.error?.(error)),
      ];
      return () => subscriptions.forEach((subscription) => subscription.remove());
    },
  };
}
