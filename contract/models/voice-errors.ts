export const VOICE_ACCOUNT_ERROR_CODES = ["VOICE_OUT_OF_CREDIT", "VOICE_KEY_REJECTED"] as const;
export type VoiceAccountErrorCode = (typeof VOICE_ACCOUNT_ERROR_CODES)[number];

export function isVoiceAccountErrorCode(value: unknown): value is VoiceAccountErrorCode {
  return VOICE_ACCOUNT_ERROR_CODES.some((code) => code === value);
}
