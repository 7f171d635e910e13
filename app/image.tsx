import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { ImageScreen } = await import("#features/messages/image-viewer/image-screen.tsx");
  return ImageScreen;
});
