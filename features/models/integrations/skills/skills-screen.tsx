import { router, Stack } from "expo-router";
import { useState } from "react";
import { rpc } from "#client/api/rpc.ts";
import type { AgentSkillCatalogEntry } from "#contract/work/skills.ts";
import { useI18n } from "#i18n/t.ts";
import { pluginSkillCount } from "#shared/integrations/installed-plugins.ts";
import {
  installedPluginParams,
  type PluginParams,
  pluginParams,
} from "#shared/integrations/plugin-params.ts";
import { skillPacks } from "#shared/integrations/plugin-search.ts";
import { trailingHeaderOptions } from "#ui/frame/header-buttons.tsx";
import { useLoad } from "#ui/hooks/use-load.ts";
import { AddRow } from "#ui/settings/add-row.tsx";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsEmpty, SettingsFailure, SettingsLoading } from "#ui/settings/settings-status.tsx";
import { GitImportForm, CatalogueSearch } from "../fields.tsx";
import { ROW_ICON_SIZE } from "../list-row.tsx";
import { openPlugin, PluginRow } from "../plugin-row.tsx";
import { Spinner } from "../spinner.tsx";
import { useMarketplace } from "../use-marketplace.ts";
import { SkillRow } from "./skill-row.tsx";

const skillsOnly = (params: PluginParams): PluginParams => ({ ...params, skillsOnly: "1" });

/** The person's own skills, the plugins that bring some, and the catalogue of skill packs. */
export function SkillsScreen() {
  const { t } = useI18n();
  const skills = useLoad((signal) => rpc("agentSkills/list", {}, { signal }));
  const marketplace = useMarketplace();
  const installs = useLoad((signal) => rpc("capabilities/list", {}, { signal }));
  const [isImporting, setImporting] = useState(false);
  const [repository, setRepository] = useState("");
  const [query, setQuery] = useState("");

  const plugins = installs.data?.filter(({ kind }) => kind === "plugin") ?? [];
  const packs = skillPacks(marketplace.entries, query);
  const status = installs.error === undefined ? marketplace.status : "partial";

  function retry() {
    skills.retry();
    installs.retry();
    void marketplace.retry();
  }

  const header = (
    <Stack.Screen
      options={trailingHeaderOptions(t("From GitHub"), () => setImporting((is) => !is))}
    />
  );
  // Coming later, the own skills would push the rest down. A search keeps its field, also on "Retry".
  if (skills.data === undefined && skills.error === undefined && query === "") {
    return (
      <SettingsPage>
        {header}
        <SettingsLoading />
      </SettingsPage>
    );
  }
  return (
    <SettingsPage>
      {header}
      {isImporting && (
        <GitImportForm
          address={repository}
          onChange={setRepository}
          onPreview={(params) => openPlugin(skillsOnly(params))}
        />
      )}
      <OwnSkills skills={skills.data?.filter(({ source }) => source !== "plugin") ?? []} />
      <SettingsGroup label={t("Plugins")}>
        {plugins.map((install) => {
          const count = pluginSkillCount(install);
          if (count === 0) return null;
          return (
            <PluginRow
              key={install.id}
              params={skillsOnly(installedPluginParams(install, marketplace.entries))}
              detail={count === 1 ? t("1 skill") : t("{count} skills", { count })}
            />
          );
        })}
      </SettingsGroup>
      <SettingsSection label={t("Browse")}>
        <CatalogueSearch label={t("Search skills")} onSearch={setQuery} />
        {status === "partial" && (
          <SettingsFailure message={t("Some plugins could not be loaded.")} onRetry={retry} />
        )}
        {status === "loading" && <Spinner />}
        {status === "ready" && packs.length === 0 && <SettingsEmpty text={t("No results")} />}
        <SettingsGroup>
          {packs.map((entry) => (
            <PluginRow
              key={entry.id}
              params={skillsOnly(pluginParams(entry))}
              isAdded={plugins.some(({ source }) => source === entry.installedSource)}
            />
          ))}
        </SettingsGroup>
      </SettingsSection>
    </SettingsPage>
  );
}

function OwnSkills({ skills }: { skills: readonly AgentSkillCatalogEntry[] }) {
  const { t } = useI18n();
  return (
    <SettingsGroup label={t("Your skills")}>
      {skills.map(({ id, name, description }) => (
        <SkillRow
          key={id}
          title={name}
          detail={description}
          chevron
          onPress={() => router.navigate({ pathname: "/skill", params: { id } })}
        />
      ))}
      <AddRow
        iconWidth={ROW_ICON_SIZE}
        title={t("New skill")}
        onPress={() => router.navigate("/skill")}
      />
    </SettingsGroup>
  );
}
