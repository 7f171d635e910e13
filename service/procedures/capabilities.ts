/*
 * Lists plugins, installs them or custom tool sources, and keeps an install's tool servers and
 * skills in step with the parts chosen for it. Installing, changing and removing a plugin all end
 * in setParts, which compares the stored parts with the wanted ones and writes only the
 * difference. Servers and skills carry the installId, which is how they are found again when their
 * part goes. Custom sources have no parts, so their row is simply saved or removed.
 */
import type { CapabilityInstall } from "#contract/tools/capabilities.ts";
import { McpRemoteEndpointSchema } from "#contract/tools/mcp-servers.ts";
import { type PluginPart, PluginPreviewSchema } from "#contract/tools/plugins.ts";
import { installedPluginParts } from "#shared/integrations/installed-plugins.ts";
import { matchesPluginQuery } from "#shared/integrations/plugin-search.ts";
import { buildSkillMd } from "#shared/server/skills/skill-md.ts";
import { type Context, notFound, ok, type Procedures, refuse, type Service } from "../context.ts";
import { type AccountItem, accountItems, newAccountItem } from "../integrations/account-items.ts";
import { marketplaceEntries, previewPlugin } from "../integrations/example-plugins.ts";
import { toolServers } from "../integrations/tool-servers.ts";
import { storedSkills } from "./skills.ts";

type InstallRow = CapabilityInstall & AccountItem;

const preview = (source: string) =>
  previewPlugin(source) ?? refuse("There is no plugin at this address.");

/** The catalogue of plugins, and what has been installed: plugins and custom sources of tools. */
export function capabilities({ store }: Service) {
  const installs = accountItems<InstallRow>(store, "install");
  const servers = toolServers(store);
  const skills = storedSkills(store);

  // Searches only what listFor gives for this context, so an id of somebody else's install is not
  // found.
  const find = (context: Context, id: string) =>
    installs.listFor(context).find((install) => install.id === id) ?? notFound("This install");

  /** A part that stays keeps its sign-ins. Without any part the install goes. */
  function setParts(context: Context, install: InstallRow, parts: PluginPart[]) {
    const installId = install.id;
    const plugin = PluginPreviewSchema.parse(install.config);
    // Read from the stored config before it is replaced. With ["connector"] stored and
    // ["connector", "skills"] wanted, only "skills" counts as added, so the servers are not made a
    // second time.
    const before = installedPluginParts(install.config);
    const isAdded = (part: PluginPart) => parts.includes(part) && !before.includes(part);
    const changed = { ...install, config: { ...install.config, parts } };
    store.together(() => {
      // Removal goes by installId alone, so it does nothing harmful when the part was never there.
      if (!parts.includes("connector")) servers.removeOfInstall(installId);
      if (!parts.includes("skills")) skills.removeOfInstall(installId);
      for (const { name, endpoint } of isAdded("connector") ? plugin.mcpServers : []) {
        servers.add(context, { name: `${plugin.name}: ${name}`, endpoint, installId });
      }
      // These skills are built from the preview's name and description and are read-only, as they
      // belong to the install.
      for (const { name, description } of isAdded("skills") ? plugin.skills : []) {
        const content = buildSkillMd({ name, description, body: "Follow the recipe." });
        const skill = { name, description, content, source: "plugin", readOnly: true } as const;
        skills.save({ ...newAccountItem(context), ...skill, installId });
      }
      if (parts.length > 0) installs.save(changed);
      else installs.remove(installId);
    });
    // Returned even when the row was just removed, so a caller has to look at the parts itself, as
    // pluginParts does.
    return changed;
  }

  return {
    marketplace: {
      catalog: ({ input }) => ({
        entries: marketplaceEntries.filter((entry) => matchesPluginQuery(entry, input.query)),
        unavailableRegistries: [],
        skippedEntries: 0,
      }),
    },
    capabilities: {
      list: ({ context }) => installs.listFor(context),
      pluginPreview: ({ input }) => preview(input.source),
      install({ input: { credential, pluginDigest, pluginParts, ...wanted }, context }) {
        // The credential itself is dropped, since this server calls nobody with it.
        const secretConfigured = Boolean(credential);
        // Spread last in the install, so the request can't set these fields. A plugin gets its
        // digest and version further down.
        const unversioned = { version: null, digest: null, secretConfigured };
        const install = { ...newAccountItem(context), ...wanted, ...unversioned };
        if (wanted.kind !== "plugin") {
          const isAddress = McpRemoteEndpointSchema.safeParse(wanted.source).success;
          return isAddress ? installs.save(install) : refuse("Enter an http or https address.");
        }
        // Looked up anew rather than taken from the request, so that the digest compared is the
        // current one.
        const plugin = preview(wanted.source);
        const { digest, version } = plugin;
        if (pluginDigest !== digest) refuse("The plugin has changed since its preview.");
        // A request that is sent again, after its answer got lost, installs nothing twice.
        const earlier = installs.listFor(context).find(({ source }) => source === wanted.source);
        // Starts without parts, so that setParts sees the wanted ones as added and creates their
        // servers and skills.
        const empty = { ...install, digest, version, config: { ...plugin, parts: [] } };
        // An earlier install keeps its id and stored config, and the parts asked for replace its
        // own. If it had only "connector" and the request names no parts, its skills are added
        // now.
        return setParts(context, earlier ?? empty, pluginParts ?? ["connector", "skills"]);
      },
      pluginParts({ input: { id, parts }, context }) {
        const install = find(context, id);
        if (install.kind !== "plugin") notFound("This plugin");
        const changed = setParts(context, install, parts);
        return { install: parts.length > 0 ? changed : null };
      },
      remove({ input, context }) {
        const install = find(context, input.id);
        // An empty list of parts takes the servers and skills away together with the row; removing
        // the row alone would leave them behind.
        if (install.kind === "plugin") setParts(context, install, []);
        else installs.remove(install.id);
        return ok;
      },
    },
  } satisfies Procedures;
}
