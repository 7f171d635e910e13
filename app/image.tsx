import { laterInOwnSpace } from "#ui/frame/later-in-own-space.ts";

export default laterInOwnSpace(async () => {
  const { ImageScreen } = await import("#features/messages/image-viewer/image-screen.tsx");
  return ImageScreen;
});
