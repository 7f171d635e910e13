import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { AiDataSharing } = await import("#features/account/ai-data/ai-data-sharing-screen.tsx");
  return AiDataSharing;
});
