import { readdirSync } from "node:fs";
import { setTimeout as sleep } from "node:timers/promises";
import { expect, test } from "vitest";
import { caller } from "#service/test-client.ts";
import { settingsRoutes } from "#ui/frame/settings-routes.ts";
import { signedIn } from "../app.ts";

/** No link leads to these. The roads for signing in and for models open them. */
const isWithoutLink = (route: string) =>
  route === "index" || route === "sign-in" || settingsRoutes[route]?.isInternal === true;

const routes = readdirSync("app", { recursive: true, encoding: "utf8" })
  .map((file) => file.replace(/^\(settings\)\//, "").replace(/\.tsx$/, ""))
  .filter((route) => /^[a-z-]+$/.test(route) && !isWithoutLink(route));

test("every route opens by a link, without an error or a warning", async () => {
  const { phone, server } = await signedIn();
  const token = phone.device.setup.storage.secrets["velmorix.session_token"] ?? "";
  const { current } = await caller(server.url, token).call("spaces/list");
  const isHome = () => phone.names().includes("Account") && phone.names().includes("Personal");

  for (const route of routes) {
    const chat = route.startsWith("group-")
      ? `groupId=${current.groups[0].id}`
      : `botId=${current.bots[0].id}`;
    await phone.open(`/${route}?${chat}`);
    await phone.until(`/${route} to cover home`, () => !isHome());
    await sleep(300); // what the screen loads is rendered too
    expect(`${route}: ${phone.names().join()}`).not.toContain("Something went wrong");
    await phone.back();
    await phone.until(`home after /${route}`, isHome);
  }
});
