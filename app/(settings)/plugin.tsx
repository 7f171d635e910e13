import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { PluginScreen } = await import("#features/models/integrations/plugin/plugin-screen.tsx");
  return PluginScreen;
});
