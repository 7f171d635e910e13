import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { SettingsModelPickerScreen } =
    await import("#features/models/connections/picker/model-picker-screen.tsx");
  return SettingsModelPickerScreen;
});
