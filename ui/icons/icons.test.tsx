import { fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { ConnectorIcon } from "./connector-icon.tsx";
import { PluginIcon } from "./plugin-icon.tsx";

afterEach(() => vi.unstubAllGlobals());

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
  rerender(<ConnectorIcon name="slack" logo="https://a.test/2.png" />);
  expect(container.querySelector("img")!.src).toBe("https://a.test/2.png");
});

test("the icon of a plugin's site is asked for once, and again after a failure", async () => {
  const asked: string[] = [];
  vi.stubGlobal("fetch", async (_address: string, { body }: { body: string }) => {
    const site = /https:[^"]+/.exec(body)![0];
    asked.push(site);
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
  await waitFor(() => expect(container.querySelectorAll("img")).toHaveLength(2));
  expect(screen.getByText("P")).toBeDefined();
  await waitFor(() => expect(asked).toHaveLength(2));
  unmount();

  const again = render(icons);
  await waitFor(() => expect(again.container.querySelectorAll("img")).toHaveLength(3));
  expect(asked).toEqual(["https://good.test", "https://bad.test", "https://bad.test"]);
});
