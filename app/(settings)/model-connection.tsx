import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { ModelConnection } =
    await import("#features/models/connections/form/model-connection-screen.tsx");
  return ModelConnection;
});
