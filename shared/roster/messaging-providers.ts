const names = new Map([
  ["sendblue", "iMessage"],
  ["slack", "Slack"],
  ["whatsapp", "WhatsApp"],
  ["telegram", "Telegram"],
  ["lark", "Feishu"],
]);

/** Each Telegram bot of a server is a provider of its own, named after the bot. */
export function messagingProviderName(provider: string): string {
  const telegramBot = /^telegram-([^]+)$/.exec(provider)?.[1];
  if (telegramBot !== undefined) return `Telegram (${telegramBot})`;
  return names.get(provider) ?? provider;
}

/** Sendblue carries several services: a message tells by which it came. */
export function messagingProviderLabel(provider: string, transport?: string | null): string {
  const isKnown = transport === "iMessage" || transport === "SMS" || transport === "RCS";
  return provider === "sendblue" && isKnown ? transport : messagingProviderName(provider);
}

export interface MessagingConnectOption {
  provider: string;
  /** By installing an app in a workspace, or by linking one's own account. */
  method: "install" | "link";
}

export function messagingConnectOptions(
  enabledProviders: readonly string[],
  canInstallSlack: boolean,
): MessagingConnectOption[] {
  const providers = new Set([...enabledProviders, ...(canInstallSlack ? ["slack"] : [])]);
  return [...providers].map((provider) => ({
    provider,
    method: provider === "slack" && canInstallSlack ? "install" : "link",
  }));
}
