import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { SpaceSettings } = await import("#features/account/spaces/space-settings-screen.tsx");
  return SpaceSettings;
});
