import { laterInOwnSpace } from "#ui/frame/later-in-own-space.ts";

export default laterInOwnSpace(async () => {
  const { GroupSettingsScreen } = await import("#features/home/group/group-settings.tsx");
  return GroupSettingsScreen;
});
