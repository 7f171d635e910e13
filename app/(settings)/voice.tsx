import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { VoiceSettings } = await import("#features/voice/settings/voice-settings-screen.tsx");
  return VoiceSettings;
});
