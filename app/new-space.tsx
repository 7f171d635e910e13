import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { NewSpace } = await import("#features/home/create/new-space.tsx");
  return NewSpace;
});
