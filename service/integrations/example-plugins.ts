/*
 * Supplies a catalogue of made-up plugins, and a preview of the plugin at a given address. Both
 * draw on one list: the catalogue entries are worked out once, when the module loads, while a
 * preview is put together on each call. The address ties them together, since the `source` of an
 * entry, handed to `previewPlugin`, leads back to the example that it came from.
 */
import { createHash } from "node:crypto";
import type { PluginMarketplaceEntry, PluginPreview } from "#contract/tools/plugins.ts";
import { comparePlugins, pluginCategory } from "#shared/integrations/plugin-filing.ts";
import { gitImportParams } from "#shared/integrations/plugin-params.ts";
import { deriveMcpSlug } from "#shared/server/mcp-slug.ts";
import { exampleLogo } from "./example-apps.ts";

interface ExamplePlugin {
  name: string;
  description: string;
  /** As a registry would call it. */
  category?: string;
  /** The host tells how a server behaves: see `tool-servers.ts`. */
  servers?: Record<string, "open" | "private" | "down">;
  /**
   * Also serve as the keywords of the catalogue entry, and their number as its skill count.
   */
  skills?: string[];
  skipped?: PluginPreview["skipped"];
}

/**
 * The order counts, though the catalogue is sorted later: a plugin's place here decides whether it
 * has a logo and in which colour. One put in the middle changes the logos of those after it.
 */
const examples: ExamplePlugin[] = [
  {
    name: "Notebook",
    description: "Search, read and write your notes.",
    category: "productivity",
    servers: { Pages: "private", Search: "open" },
    skills: ["meeting-notes", "weekly-review"],
    skipped: [
      { kind: "mcp_stdio", name: "Local sync", reason: "It would run on the server." },
      { kind: "unsupported_field", name: "hooks", reason: "Hooks are not read." },
    ],
  },
  ...["Checklist", "Dayplan", "Minutes", "Whiteboard"].map((name): ExamplePlugin => ({
    name,
    description: `Work with ${name} from any chat.`,
    category: "productivity",
    servers: { Tools: "open" },
  })),
  {
    name: "Ledger",
    description: "Invoices, receipts and balances.",
    category: "finance",
    servers: { Books: "private" },
  },
  {
    name: "Shipyard",
    description: "Follow builds and releases.",
    category: "development",
    servers: { Builds: "down" },
  },
  { name: "Weather", description: "Forecasts for any place.", servers: { Forecast: "open" } },
  // It stands for an app of the catalogue.
  {
    name: "Calendar",
    description: "Plan your days and prepare for meetings.",
    category: "productivity",
    servers: { Events: "private" },
    skills: ["plan-my-day"],
  },
  {
    name: "Writing kit",
    description: "From a first outline to a clean copy.",
    skills: ["outline", "draft", "shorten", "proofread", "headline", "summary", "translate"],
  },
  { name: "Trip planner", description: "Routes and packing lists.", skills: ["packing-list"] },
];

/**
 * The examples share one path, so only the part after `#` tells them apart. Two names with the
 * same slug would share an address, and `findPlugin` would return the first for both.
 */
const sourceOf = ({ name }: ExamplePlugin) =>
  `https://code.example.com/example/plugins#${deriveMcpSlug(name)}`;

/**
 * Gives lowercase hex: 40 characters for sha1, 64 for sha256.
 */
const hash = (algorithm: string, text: string) => createHash(algorithm).update(text).digest("hex");

export const marketplaceEntries: PluginMarketplaceEntry[] = examples
  .map((plugin, index) => {
    // `index` is still the place in `examples`, as sorting comes last. Index 0 gets hue 200, index
    // 1 no logo, and index 5 gets 435, which `exampleLogo` wraps to 75.
    const name = deriveMcpSlug(plugin.name);
    return {
      id: `example/${name}`,
      name,
      displayName: plugin.name,
      description: plugin.description,
      keywords: plugin.skills ?? [],
      category: pluginCategory({ name, category: plugin.category ?? null }),
      logo: index % 3 === 1 ? null : exampleLogo(index * 47 + 200),
      homepage: null,
      domains: [`${name}.example.com`],
      registry: "example",
      source: sourceOf(plugin),
      installedSource: sourceOf(plugin),
      hasConnector: plugin.servers !== undefined,
      skillCount: plugin.skills?.length ?? 0,
    };
  })
  .toSorted(comparePlugins);

/** Any repository outside the catalogue holds the same small plugin. Undefined for no repository. */
function findPlugin(source: string): ExamplePlugin | undefined {
  // The whole address has to match, fragment included. With another fragment the same path counts
  // as an outside repository.
  const listed = examples.find((plugin) => sourceOf(plugin) === source);
  if (listed || !/^https:\/\/[^/\s]+\/[^/\s]+\/\S+$/.test(source)) return listed;
  const { name } = gitImportParams(source);
  // Named after the repository, so that imports with different names bring different skills.
  const skills = [`${deriveMcpSlug(name)}-basics`];
  return { name, description: "An imported plugin.", servers: { Tools: "open" }, skills };
}

export function previewPlugin(source: string): PluginPreview | undefined {
  const plugin = findPlugin(source);
  if (!plugin) return undefined;
  // Examples leave out what they lack. The defaults turn that into empty lists, so the mapping
  // below needs no checks.
  const { name, description, servers = {}, skills = [], skipped = [] } = plugin;
  // `resolvedSha` depends on the address alone and `digest` on the plugin's content, so editing an
  // example changes its digest but not its sha.
  return {
    format: "agent-plugins",
    name,
    version: "1.0.0",
    description,
    author: null,
    homepage: null,
    repository: null,
    license: null,
    keywords: [],
    resolvedSha: hash("sha1", source),
    installedSource: source,
    digest: `sha256:${hash("sha256", JSON.stringify(plugin))}`,
    skills: skills.map((skill) => ({ name: skill, description: `A recipe from ${name}.` })),
    mcpServers: Object.entries(servers).map(([server, host]) => ({
      name: server,
      transport: "streamable_http",
      endpoint: `https://${host}.example.com/${deriveMcpSlug(server)}`,
      staticHeaderKeys: [],
    })),
    skipped,
  };
}
