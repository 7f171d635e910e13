import { laterInOwnSpace } from "#ui/frame/later-in-own-space.ts";

export default laterInOwnSpace(async () => {
  const { ArtifactsScreen } = await import("#features/messages/library/artifacts-screen.tsx");
  return ArtifactsScreen;
});
