import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { NewGroup } = await import("#features/home/create/new-group.tsx");
  return NewGroup;
});
