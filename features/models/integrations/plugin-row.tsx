import { router } from "expo-router";
import type { ReactElement } from "react";
import { useI18n } from "#i18n/t.ts";
import type { PluginParams } from "#shared/integrations/plugin-params.ts";
import { PluginIcon } from "#ui/icons/plugin-icon.tsx";
import { ListRow, ROW_ICON_SIZE } from "./list-row.tsx";

export const openPlugin = (params: PluginParams) =>
  router.navigate({ pathname: "/plugin", params });

interface PluginRowProps {
  params: PluginParams;
  /** In place of the plugin's description. */
  detail?: string;
  isAdded?: boolean;
  button?: ReactElement | null;
}

/** Leads to the plugin's screen. */
export function PluginRow({ params, detail, isAdded, button }: PluginRowProps) {
  const { t } = useI18n();
  const { name, logo, site, description } = params;
  return (
    <ListRow
      leading={<PluginIcon name={name} logo={logo} site={site} size={ROW_ICON_SIZE} />}
      title={name}
      detail={detail ?? description}
      value={isAdded ? t("Added") : undefined}
      chevron={!isAdded && !button}
      button={button}
      onPress={() => openPlugin(params)}
    />
  );
}
