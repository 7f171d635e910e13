import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { ArtifactDetailScreen } =
    await import("#features/messages/library/artifact-detail-screen.tsx");
  return ArtifactDetailScreen;
});
