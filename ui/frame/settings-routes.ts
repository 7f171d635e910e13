interface SettingsRoute {
  /** The header's title, as a key for `t`. */
  title: string;
  /** The route's parameter `name` takes the title's place. */
  isNamed?: boolean;
  /** The screen answers a request that only lives in memory, so no link can lead to it. */
  isInternal?: boolean;
}

/** Every file of `app/(settings)/` has its line here. */
export const settingsRoutes: Record<string, SettingsRoute> = {
  account: { title: "Account" },
  "add-integration": { title: "Add custom" },
  "ai-data-sharing": { title: "AI data sharing" },
  approvals: { title: "Rules" },
  "archived-bots": { title: "Archived" },
  "change-password": { title: "Change password" },
  integration: { title: "" },
  "integration-setup": { title: "Server integrations" },
  integrations: { title: "Integrations" },
  language: { title: "Language" },
  messaging: { title: "Messaging" },
  "model-connection": { title: "Model", isInternal: true },
  "model-picker": { title: "Model", isInternal: true },
  models: { title: "Models" },
  plugin: { title: "", isNamed: true },
  "signup-survey": { title: "Welcome to Velmorix" },
  skill: { title: "" },
  skills: { title: "Skills" },
  space: { title: "Space", isNamed: true },
  "team-conversation": { title: "" },
  vault: { title: "Vault" },
  voice: { title: "Voice" },
  wallet: { title: "Wallet" },
};
