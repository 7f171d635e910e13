export { SettingsLayout as default } from "#ui/frame/settings-layout.tsx";
