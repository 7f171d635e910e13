import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { AddIntegration } = await import("#features/models/integrations/apps/add-screen.tsx");
  return AddIntegration;
});
