import { useEffect, useState } from "react";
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
      const icon = await siteIcon(site);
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

const icons = new Map<string, Promise<string | null>>();

/** Asks once for each site, unless that fails. */
function siteIcon(site: string): Promise<string | null> {
  const known = icons.get(site);
  if (known) return known;
  const request = loadSiteFavicon(site).then(
    ({ icon }) => icon,
    () => {
      icons.delete(site);
      return null;
    },
  );
  icons.set(site, request);
  return request;
}
