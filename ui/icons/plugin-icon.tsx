import { useEffect, useState } from "react";
import { createKeyedPromiseCache } from "#shared/state/keyed-promise-cache.ts";
import { ConnectorIcon, type ConnectorIconProps } from "./connector-icon.tsx";
import { loadSiteFavicon } from "./link-favicon.ts";

export interface PluginIconProps extends ConnectorIconProps {
  /** The origin of the plugin's website, whose icon stands in for a missing logo. */
  site?: string | null | undefined;
}

export function PluginIcon({ name, logo, site, size }: PluginIconProps) {
  const [found, setFound] = useState<{ site: string; icon: string | null }>();

  useEffect(() => {
    if (logo || !site) return undefined;
    let isWanted = true;
    const find = async () => {
      const icon = await icons.get(site).catch(() => null);
      if (isWanted) setFound({ site, icon });
    };
    void find();
    return () => {
      isWanted = false;
    };
  }, [logo, site]);

  const icon = found?.site === site ? found?.icon : undefined;
  return <ConnectorIcon name={name} logo={logo || icon} size={size} />;
}

/** Each site is asked for once, unless that fails. */
const icons = createKeyedPromiseCache(async (site) => (await loadSiteFavicon(site)).icon);
