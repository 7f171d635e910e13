import { createContext, type ReactNode, useContext, useEffect, useSyncExternalStore } from "react";
import { createListeners } from "#shared/state/listeners.ts";
import { linkFaviconOrigin } from "./link-labels.ts";

export interface LinkFaviconLoader {
  /** The server that is asked. Each has icons of its own. */
  endpoint: string;
  load: (origin: string) => Promise<{ icon: string | null; retry?: boolean | undefined }>;
  /** Stands in for an icon that isn't there. */
  globe: (color: string) => ReactNode;
}

export const LinkFaviconsContext = createContext<LinkFaviconLoader | undefined>(undefined);

/** While a reply grows, its addresses may still be half written. */
export const LinkFaviconsPausedContext = createContext(false);

const MAX_ATTEMPTS = 3;
const RETRY_MS = 10_000;
const COOLDOWN_MS = 300_000;

interface Site {
  /** Null when the site has no usable icon, absent until that is known. */
  icon?: string | null;
  /** How many tiles show it. */
  users: number;
  /** Also while a retry waits. */
  isLoading: boolean;
  retry?: ReturnType<typeof setTimeout> | undefined;
  failedAt: number;
}

/** By server and origin, until the app ends. */
const sites = new Map<string, Site>();
const changes = createListeners();

function siteOf(key: string): Site {
  const site = sites.get(key) ?? { users: 0, isLoading: false, failedAt: -Infinity };
  sites.set(key, site);
  return site;
}

const subscribe = changes.subscribe;

function settle(site: Site, icon: string | null) {
  site.icon = icon;
  changes.notify();
}

function show(site: Site) {
  site.users += 1;
  return () => {
    site.users -= 1;
    if (site.users > 0 || site.retry === undefined) return;
    clearTimeout(site.retry);
    site.retry = undefined;
    site.isLoading = false;
  };
}

function requestIcon(site: Site, load: () => ReturnType<LinkFaviconLoader["load"]>) {
  const isCoolingDown = Date.now() - site.failedAt < COOLDOWN_MS;
  if (site.icon !== undefined || site.isLoading || isCoolingDown) return;
  site.isLoading = true;
  void attempt(1);

  async function attempt(number: number): Promise<void> {
    try {
      const { icon, retry } = await load();
      if (retry && site.users > 0 && number < MAX_ATTEMPTS) {
        site.retry = setTimeout(() => {
          site.retry = undefined;
          void attempt(number + 1);
        }, RETRY_MS);
        return;
      }
      if (!retry) settle(site, icon);
      else if (site.users > 0) site.failedAt = Date.now();
    } catch {
      site.failedAt = Date.now(); // The globe stands there until a tile asks again.
    }
    site.isLoading = false;
  }
}

/** The icon of the site that an address leads to, null while there is none. */
export function useLinkFavicon(address: string): { icon: string | null; unusable: () => void } {
  const loader = useContext(LinkFaviconsContext);
  const isPaused = useContext(LinkFaviconsPausedContext);
  const origin = linkFaviconOrigin(address);
  const key = JSON.stringify([loader?.endpoint ?? "", origin]);
  const icon = () => (origin === undefined ? null : (sites.get(key)?.icon ?? null));

  useEffect(() => (origin === undefined ? undefined : show(siteOf(key))), [key, origin]);
  useEffect(() => {
    if (loader && !isPaused && origin !== undefined) {
      requestIcon(siteOf(key), () => loader.load(origin));
    }
  }, [loader, isPaused, origin, key]);

  return {
    icon: useSyncExternalStore(subscribe, icon, icon),
    unusable: () => settle(siteOf(key), null),
  };
}
