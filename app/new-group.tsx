import { laterInOwnSpace } from "#ui/frame/later-in-own-space.ts";

export default laterInOwnSpace(async () => {
  const { NewGroup } = await import("#features/home/create/new-group.tsx");
  return NewGroup;
});
