import type { AnalyticsScreen } from "#contract/account/analytics.ts";

/** The first match counts. */
const screens: readonly (readonly [RegExp, AnalyticsScreen])[] = [
  [/^\/(?:app)?$/, "home"],
  [/^\/onboarding$/, "onboarding"],
  [/^\/(?:app\/artifacts(?:\/[^/]+)?|artifacts|artifact|image)$/, "artifacts"],
  [/^\/app\/board$/, "board"],
  [/^\/(?:app\/(?:g\/)?[^/]+|thread|group-thread)$/, "chat"],
  [/^\/computer$/, "computer"],
  [/^\/search$/, "search"],
  [/^\/new$/, "new_bot"],
  [/^\/bot-profile$/, "bot_profile"],
  [/^\/routine$/, "routine"],
  [
    /^\/(?:integrations(?:\/setup)?|integration-setup|integration|add-integration)$/,
    "integrations",
  ],
  [
    /^\/(?:voice|language|archived-bots|ai-data-sharing|change-password|account|models|bot-settings|group-settings|new-space|new-group)$/,
    "settings",
  ],
];

/** The name under which a visit to this path is counted; none for paths that aren't. */
export function analyticsScreen(path: string): AnalyticsScreen | undefined {
  return screens.find(([pattern]) => pattern.test(path))?.[1];
}
