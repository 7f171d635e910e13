import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { ArtifactsScreen } = await import("#features/messages/library/artifacts-screen.tsx");
  return ArtifactsScreen;
});
