import type { Procedures } from "../context.ts";
import { exampleLogo } from "../integrations/example-apps.ts";

/** This server fetches nothing, so only these sites have an icon. */
const icons = new Map([
  ["https://example.com", exampleLogo(210)],
  ["https://checklist.example.com", exampleLogo(140)],
]);

export const links = () =>
  ({
    links: { favicon: ({ input }) => ({ icon: icons.get(input.origin) ?? null }) },
  }) satisfies Procedures;
