/** What `loadScreens` brings. */
export { AddIntegration } from "./add-screen.tsx";
export { AppScreen } from "./app-screen.tsx";
export { Integrations } from "./integrations-screen.tsx";
