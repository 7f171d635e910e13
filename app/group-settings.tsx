import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { GroupSettings } = await import("#features/home/group/group-settings.tsx");
  return GroupSettings;
});
