import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { currentApiBase } from "#client/session/server.ts";
import type { ProcedureOutput } from "#contract/catalogue/procedures.ts";
import { beforeExtraScript } from "#platform/runtime/at-rest.ts";

type Favicon = ProcedureOutput<"links/favicon">;

/** For a link in a message. A site without a domain of its own has no icon. */
export async function loadLinkFavicon(origin: string, apiBase: string): Promise<Favicon> {
  await beforeExtraScript();
  const { iconOrigin } = await import("./icon-origin.ts"); // with a long list of domains
  const site = iconOrigin(origin);
  return site === undefined ? { icon: null } : loadSiteFavicon(site, apiBase);
}

/** Asks the server for the icon of a website, which so never learns who looks at its link. */
export async function loadSiteFavicon(
  origin: string,
  apiBase: string = currentApiBase(),
): Promise<Favicon> {
  const requestContext = await captureApiRequestContext();
  if (requestContext.apiBase !== apiBase) throw new Error("Server changed");
  const favicon = await rpc("links/favicon", { origin }, { timeoutMs: 15_000, requestContext });
  if (currentApiBase() !== apiBase) throw new Error("Server changed");
  return favicon;
}
