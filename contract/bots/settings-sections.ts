/** The entries of a bot's settings that are folded away, in their order. */
export const BOT_SETTINGS_ADVANCED_ORDER = [
  "model",
  "thinking",
  "computer",
  "memoryScope",
  "readAloud",
  "voice",
  "crossSpaceCommunication",
  "fleetManagement",
  "description",
  "disabledTools",
  "credentials",
  "skills",
  "export",
  "clear",
] as const;

/** The sections of a bot's settings, each with its entries in their order. */
export const BOT_SETTINGS_SECTIONS = {
  profile: ["instructions"],
  openWork: ["scratchpad"],
  memory: ["knowledge"],
  advanced: BOT_SETTINGS_ADVANCED_ORDER,
} as const;
