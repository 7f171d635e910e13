/*
 * Reads an agent's name and description from loosely written "label: value" lines. Each line loses
 * its list mark and emphasis, `identityValue` turns hints and template phrases into "", and only
 * filled values are kept.
 */
import { withLineFeeds } from "./items.ts";

export interface OpenClawIdentity {
  name?: string | undefined;
  description?: string | undefined;
  /** The labels of the filled fields that a bot has no place for. */
  unused: string[];
}

/**
 * In order of preference: the first of these that is filled becomes the description, wherever it
 * stands in the text.
 */
const descriptionKeys = ["theme", "creature", "vibe"];
const unusedLabels = ["Emoji", "Avatar"];

/** What the template says where nobody has filled a field. */
const placeholders = new Set([
  "not set yet",
  "pick something you like",
  "ai? robot? familiar? ghost in the machine? something weirder?",
  "how do you come across? sharp? warm? chaotic? calm?",
  "your signature - pick one that feels right",
  "workspace-relative path, http(s) url, or data uri",
]);

function identityValue(written: string): string {
  let value = written.trim().replace(/\s+/g, " ");
  // Peels one pair of marks per turn, so "__calm__" becomes "_calm_" and then "calm". The length
  // check keeps a lone "*" from being cut.
  while (value.length >= 2 && /^[*_`]/.test(value) && value.endsWith(value.charAt(0))) {
    value = value.slice(1, -1).trim();
  }
  const isHint = value.startsWith("(") && value.endsWith(")");
  return isHint || placeholders.has(value.replace(/[–—]/g, "-").toLowerCase()) ? "" : value;
}

/** Reads lines such as "- **Name:** Ada". */
export function parseOpenClawIdentity(text: string): OpenClawIdentity {
  const fields = new Map<string, string>();
  for (const written of withLineFeeds(text).split("\n")) {
    // In "**Name:** Ada" the closing marks follow the colon and would end up in the value, so the
    // pair is removed before the split.
    const line = written
      .trim()
      .replace(/^-\s*/, "")
      .replace(/^([*_`]+)([A-Za-z]+):\1/, "$2:");
    const colon = line.indexOf(":");
    if (colon < 1) continue;
    const key = line.slice(0, colon).replace(/[*_`]/g, "").trim().toLowerCase();
    const value = identityValue(line.slice(colon + 1));
    // The first filled value wins. An empty one doesn't take the place, so a later line can still
    // fill it.
    if (value && !fields.has(key)) fields.set(key, value);
  }
  return {
    name: fields.get("name"),
    description: descriptionKeys.map((key) => fields.get(key)).find(Boolean),
    unused: unusedLabels.filter((label) => fields.has(label.toLowerCase())),
  };
}
