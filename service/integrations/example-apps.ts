export interface ExampleApp {
  slug: string;
  name: string;
  logo: string | null;
  /** What becomes of a sign-in: "none" is for an app that needs none. */
  signIn: "granted" | "refused" | "none";
}

export const CONNECTOR_ID = "composio";

/** A ring on a coloured square, as a data address: this server loads nothing from outside. */
export function exampleLogo(hue: number): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24"><rect width="24" height="24" rx="6" fill="hsl(${hue % 360},65%,50%)"/><circle cx="12" cy="12" r="5" fill="none" stroke="#fff" stroke-width="3"/></svg>`;
  return `data:image/svg+xml;base64,${btoa(svg)}`;
}

/** One of the five featured apps is left out, to show the tile of a missing one. */
const featured = ["Gmail", "Google Calendar", "Google Drive", "Slack"];

const makers = ["Acorn", "Birch", "Cedar", "Fern", "Heath", "Larch", "Maple", "Reed", "Sorrel"];
const products = ["Books", "Desk", "Forms", "Mail", "Notes", "Shop", "Tasks"];
const madeUp = makers.flatMap((maker) => products.map((product) => `${maker} ${product}`));
const others = ["Calendar", "Daily News", "Lockbox", "Pantry", "Timesheet", "Trailmap", "Wishlist"];

const signIns = new Map<string, ExampleApp["signIn"]>([
  ["Daily News", "none"],
  ["Lockbox", "refused"],
]);

/** More than one page of the integrations screen holds. */
export const exampleApps: ExampleApp[] = [...featured, ...[...madeUp, ...others].toSorted()].map(
  (name, index) => ({
    slug: name.toLowerCase().replaceAll(" ", ""),
    name,
    logo: index % 5 === 4 ? null : exampleLogo(index * 67),
    signIn: signIns.get(name) ?? "granted",
  }),
);

export const exampleTools = ({ slug, name }: ExampleApp) =>
  ["search", "read", "create", "update"].map((verb) => ({
    name: `${slug}_${verb}_item`.toUpperCase(),
    description: `Lets a bot ${verb} items in ${name}.`,
  }));
