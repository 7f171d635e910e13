import { z } from "zod";

const origin = "http://navigation.invalid";
const reservedPaths = ["/app", "/api", "/rpc", "/novnc", "/health"];

/** The path is resolved first: "/docs/../api" leads to a reserved one. */
function isPageOfThisServer(path: string): boolean {
  if (!path.startsWith("/") || path.startsWith("//") || /[\\\s]/.test(path)) return false;
  const url = new URL(path, origin);
  return (
    url.origin === origin &&
    !reservedPaths.some((each) => url.pathname === each || url.pathname.startsWith(`${each}/`))
  );
}

/** A page of the same server that its operator adds to the web client's navigation. */
export const NavLinkSchema = z.object({
  id: z.string().regex(/^[a-z0-9-]{1,32}$/),
  label: z.string().trim().min(1).max(40),
  path: z.string().max(400).refine(isPageOfThisServer),
  /** The page's frame may act as part of this server's origin. */
  trusted: z.boolean().default(false),
});
export type NavLink = z.infer<typeof NavLinkSchema>;

const navLinkList = z
  .array(NavLinkSchema.strict())
  .max(10)
  .refine((links) => new Set(links.map(({ id }) => id)).size === links.length);

/** Reads the server setting "TOVELA_NAV_LINKS", a JSON array. */
export function parseNavLinks(text?: string): NavLink[] {
  if (!text?.trim()) return [];
  const result = navLinkList.safeParse(parseJson(text));
  if (result.success) return result.data;
  const problems = result.error.issues.map(
    ({ path, message }) => `${path.join(".") || "value"}: ${message}`,
  );
  throw new Error(`Invalid TOVELA_NAV_LINKS: ${problems.join("; ")}`);
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new Error("TOVELA_NAV_LINKS must be a JSON array");
  }
}

/** The sandbox tokens of the frame that shows the page. */
export function navLinkSandbox({ trusted }: Partial<NavLink>): string {
  const tokens = "allow-scripts allow-forms allow-popups allow-downloads";
  return trusted ? `${tokens} allow-same-origin` : tokens;
}
