/*
 * Covers what an icon falls back on and what the server is asked for. The first tests render a
 * logo or its letter; the later ones replace `fetch`, note the sites in the request bodies and
 * compare them with what is drawn. Plugin icons share a cache that outlives their components, so
 * the order of the two renders matters there.
 */
import { fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { currentApiBase } from "#client/session/server.ts";
import { ConnectorIcon } from "./connector-icon.tsx";
import { loadLinkFavicon } from "./link-favicon.ts";
import { PluginIcon } from "./plugin-icon.tsx";

afterEach(() => vi.unstubAllGlobals());

// The name is trimmed first, so blanks alone leave no character and the question mark steps in.
// The last letter takes two UTF-16 units, and `name[0]` would cut it in half.
test.each([
  ["  slack", "S"],
  ["   ", "?"],
  ["𝒜pp", "𝒜"],
])("without a logo %j is %s", (name, letter) => {
  const { container } = render(<ConnectorIcon name={name} />);
  expect(container.textContent).toBe(letter);
});

test("a letter stands in for a logo that can't be drawn, until there is another one", () => {
  const { container, rerender } = render(
    <ConnectorIcon name="slack" logo="https://a.test/1.png" />,
  );
  fireEvent.error(container.querySelector("img")!);
  expect(container.textContent).toBe("S");
  // Only the address that failed is remembered as broken, so a different one is tried at once.
  rerender(<ConnectorIcon name="slack" logo="https://a.test/2.png" />);
  expect(container.querySelector("img")!.src).toBe("https://a.test/2.png");
});

test("the icon of a plugin's site is asked for once, and again after a failure", async () => {
  const asked: string[] = [];
  vi.stubGlobal("fetch", async (_address: string, { body }: { body: string }) => {
    const site = /https:[^"]+/.exec(body)![0];
    asked.push(site);
    // The site has just been added, so its first index is the last one only on the first request.
    // That one fails and the next succeeds.
    const isFirstOfBad = site === "https://bad.test" && asked.indexOf(site) === asked.length - 1;
    if (isFirstOfBad) return Response.json({ json: { message: "No" } }, { status: 500 });
    return Response.json({ json: { icon: `${site}/icon.png` } });
  });
  const sites = ["https://good.test", "https://good.test", "https://bad.test"];
  const icons = (
    <>
      {sites.map((site, index) => (
        <PluginIcon key={`${index}`} name="plugin" site={site} />
      ))}
    </>
  );
  const { container, unmount } = render(icons);
  // Both icons of the good site share one answer. The bad site's failure becomes a null icon,
  // which leaves the letter P.
  await waitFor(() => expect(container.querySelectorAll("img")).toHaveLength(2));
  expect(screen.getByText("P")).toBeDefined();
  await waitFor(() => expect(asked).toHaveLength(2));
  unmount();

  // The good site's answer is still in the cache, while the failed one was not kept. So only the
  // bad site is asked for again, which makes three requests in all.
  const again = render(icons);
  await waitFor(() => expect(again.container.querySelectorAll("img")).toHaveLength(3));
  expect(asked).toEqual(["https://good.test", "https://bad.test", "https://bad.test"]);
});

// Subdomain and port are dropped and the scheme stays. `co.uk` is a public suffix, so the site's
// own domain there is `site.co.uk`. An IP address has no domain, and no request is made at all.
test.each([
  ["https://acct-4711-pin-0815.evil.example:31337", "https://evil.example"],
  ["http://news.site.co.uk", "http://site.co.uk"],
  ["https://[2001:db8::4711:815]", undefined],
])("for a link to %s the server is asked about %s", async (origin, site) => {
  const asked: unknown[] = [];
  vi.stubGlobal("fetch", async (_address: string, { body }: { body: string }) => {
    asked.push(JSON.parse(body).json.origin);
    return Response.json({ json: { icon: null } });
  });
  await loadLinkFavicon(origin, currentApiBase());
  expect(asked).toEqual(site ? [site] : []);
});
