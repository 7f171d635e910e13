import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { Integrations } =
    await import("#features/models/integrations/apps/integrations-screen.tsx");
  return Integrations;
});
