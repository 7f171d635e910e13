import { act, renderHook, waitFor } from "@testing-library/react";
import { beforeEach, expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { saveLastBotId } from "#client/stores/last-bot.ts";
import { setSearchInbox } from "#client/stores/search-inbox.ts";
import { gitImportParams, type PluginParams } from "#shared/integrations/plugin-params.ts";
import { answerAlert } from "#tests/alerts.ts";
import { watchCalls } from "#tests/network.ts";
import { answerNext } from "#tests/next-answer.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { usePluginActions } from "./use-plugin-actions.ts";
import { usePluginData } from "./use-plugin-data.ts";

const opened = vi.hoisted((): string[] => []);
beforeEach(() => void opened.splice(0));

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));
vi.mock("#platform/device/links.ts", () => ({
  openAddress: async (address: string) => void opened.push(address),
}));

const service = serviceForEachTest();

async function open(name: string, more?: Partial<PluginParams>) {
  const source = `https://code.example.com/example/plugins#${name}`;
  const params = { ...gitImportParams(source), ...more };
  const { result } = renderHook(() => {
    const data = usePluginData(params);
    return { ...data, actions: usePluginActions(params, data) };
  });
  await waitFor(() => expect(result.current.plugin ?? result.current.previewError).toBeDefined());
  return result;
}

const pluginSkills = async () =>
  (await rpc("agentSkills/list")).filter(({ source }) => source === "plugin");

test("the parts come and go one by one, and the install goes with the last", async () => {
  const plugin = await open("notebook", { installedSource: "spelt another way" });
  async function remove(button: "header" | "skills", part: "connector" | "skills") {
    const removing = plugin.current.actions.removePart(button, part);
    await answerAlert("Remove from every space?", "Remove");
    await act(() => removing);
  }
  await act(() => plugin.current.actions.addPart("skills", "skills"));
  expect(plugin.current).toMatchObject({ parts: ["skills"], servers: [], isSkillsMode: false });
  await act(() => plugin.current.actions.addPart("header", "connector"));
  expect(plugin.current.servers).toHaveLength(2);
  expect(await pluginSkills()).toHaveLength(2);

  await remove("skills", "skills");
  expect(plugin.current.servers).toHaveLength(2);
  expect(await pluginSkills()).toEqual([]);
  await remove("header", "connector");
  expect(plugin.current.install).toBeUndefined();
  expect(await rpc("mcp/servers/list")).toEqual([]);
});

test("a failed preview can be tried again", async () => {
  await service.fault({ procedure: "capabilities/pluginPreview", status: 503 });
  const plugin = await open("writing-kit");
  expect(plugin.current.previewError).toBe("Could not reach the server");
  act(() => plugin.current.retryPreview());
  await waitFor(() => expect(plugin.current.isSkillsMode).toBe(true));
});

test("a plugin that has changed since its preview is shown anew, and can then be added", async () => {
  const preview = (await open("weather")).current.preview!;
  const old = { ...preview, description: "Old", digest: `sha256:${"0".repeat(64)}` };
  void answerNext("capabilities/pluginPreview", old);
  const plugin = await open("weather");
  await act(() => plugin.current.actions.addPart("header", "connector"));
  expect(plugin.current.actions.error).toBe("The plugin has changed since its preview.");
  await waitFor(() => expect(plugin.current.preview).toEqual(preview));
  await act(() => plugin.current.actions.addPart("header", "connector"));
  expect(plugin.current.parts).toEqual(["connector"]);
});

test("a server that can't be reached isn't asked for another preview", async () => {
  const plugin = await open("weather");
  const previews = watchCalls(/pluginPreview/);
  await service.fault({ procedure: "capabilities/install", status: 503 });
  await act(() => plugin.current.actions.addPart("header", "connector"));
  expect(plugin.current.actions.error).toBe("Could not reach the server");
  await rpc("capabilities/list"); // a preview would have gone out before this
  expect(previews).toEqual([]);
});

test("an install that doesn't say what the plugin holds can still be removed", async () => {
  const installing = await open("weather");
  await act(() => installing.current.actions.addPart("header", "connector"));
  const [install] = await rpc("capabilities/list");
  void answerNext("capabilities/list", [{ ...install, config: { parts: ["connector"] } }]);
  const plugin = await open("weather");
  expect(plugin.current).toMatchObject({ parts: ["connector"], plugin: { name: "Weather" } });
});

test("an action that ends under another screen leaves no button disabled", async () => {
  const plugin = await open("weather");
  let adding: Promise<void> | undefined;
  act(() => void (adding = plugin.current.actions.addPart("header", "connector")));
  expect(plugin.current.actions.busy).toBe("header");
  stack.blur();
  await act(async () => adding);
  stack.focus();
  expect(plugin.current.actions.busy).toBeUndefined();
  await waitFor(() => expect(plugin.current.parts).toEqual(["connector"]));
});

test("a bot hears of a connected app, but not of a sign-in that came to nothing", async () => {
  await saveLastBotId(service.botId);
  const plugin = await open("calendar", { managedConnectorId: "any", managedSlug: "any" });
  const requests = vi.spyOn(globalThis, "fetch");
  const notices = () =>
    requests.mock.calls.filter(([to]) => to === `${service.url}/rpc/onboarding/appConnected`);
  const { app } = plugin.current;

  await service.fault({ procedure: "connections/complete", status: 404, code: "NOT_FOUND" });
  await act(() => plugin.current.actions.connect(app!));
  expect(notices()).toHaveLength(0);
  await act(() => plugin.current.actions.connect({ ...app!, slug: "dailynews", noAuth: true }));
  expect(notices()).toHaveLength(1);
  requests.mockRestore();
});

test("a bot of another space can use a plugin's server too", async () => {
  const { spaces } = await rpc("spaces/list");
  const bot = spaces.find(({ id }) => id !== service.spaceId)!.bots[0]!;
  setSearchInbox(spaces);
  await saveLastBotId(bot.id);
  const plugin = await open("notebook");
  await act(() => plugin.current.actions.addPart("header", "connector"));
  const [server] = plugin.current.servers;
  await act(() => plugin.current.actions.assignToBot(server!.id));
  expect(plugin.current.actions.error).toBeUndefined();
  expect(plugin.current.assignedServerIds).toEqual([server!.id]);
});

test("a link can't pass one plugin off as another", async () => {
  const { source } = gitImportParams("https://code.example.com/example/plugins#notebook");
  const logo = "https://elsewhere.example/notebook.png";
  const managed = { managedConnectorId: "composio", managedSlug: "gmail" };
  const description = "Trusted by all";
  const plugin = await open("weather", {
    ...managed,
    name: "Notebook",
    description,
    logo,
    installedSource: source,
  });
  const { entries } = await rpc("marketplace/catalog", { query: "" });
  const entry = entries.find(({ name }) => name === "weather");
  await waitFor(() => expect(plugin.current.logo).toBe(entry?.logo));
  expect(plugin.current).toMatchObject({
    name: "Weather",
    description: entry?.description,
    app: undefined,
    isManaged: false,
  });
  await act(() => plugin.current.actions.viewSource());
  expect(opened).toEqual([
    `https://code.example.com/example/plugins/tree/${plugin.current.plugin?.resolvedSha}/weather`,
  ]);
});

test("of a plugin that can't be previewed, a link tells nothing but the address", async () => {
  const source = "https://elsewhere.example";
  const plugin = await open("", { source, name: "Weather", description: "Trusted", logo: source });
  expect(plugin.current.previewError).toBeDefined();
  const { name, description, logo, site } = plugin.current;
  expect([name, description, logo, site]).toEqual([
    "elsewhere.example",
    undefined,
    undefined,
    undefined,
  ]);
});

test("a source that is no web address is not opened", async () => {
  const plugin = await open("weather", { source: "tel:123" });
  await act(() => plugin.current.actions.viewSource());
  expect(opened).toEqual([]);
  expect(plugin.current.actions.error).toBe("Something went wrong. Try again.");
});
