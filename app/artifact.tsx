import { laterInOwnSpace } from "#ui/frame/later-in-own-space.ts";

export default laterInOwnSpace(async () => {
  const { ArtifactDetailScreen } =
    await import("#features/messages/library/artifact-detail-screen.tsx");
  return ArtifactDetailScreen;
});
