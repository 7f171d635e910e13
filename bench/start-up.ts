import type { BrowserContext } from "@playwright/test";
import type { Bench, Visit } from "./browser.ts";
import type { Measures } from "./measure.ts";
import { contractBytes, contractLoadTime } from "./script-parts.ts";

/** What a person reads on the page once it can be used. */
const signInText = "Continue";
const homeText = "Milo";
const emptyText = "Use here";

/**
 * The app then says that another tab runs it: the emptiest page of this build, drawn by the same
 * script. What the others take longer is their own doing.
 */
const holdOnlyTab = (context: BrowserContext) =>
  context.addInitScript(() => {
    void navigator.locks.request("only-tab", () => new Promise(() => {}));
  });

export function startUp(bench: Bench): Measures {
  /** When the text stood there, and what had been fetched until then. */
  const start = (text: string, visit: Visit = {}) =>
    bench.visit(visit, async (page) => {
      // Timed within the page, since the tools that watch it are slowed down too.
      await page.addInitScript((awaited) => {
        const look = () => {
          if (document.querySelector("#root")?.textContent.includes(awaited))
            performance.mark("usable");
          else requestAnimationFrame(look);
        };
        look();
      }, text);
      await page.goto("/");
      await page.waitForFunction(() => performance.getEntriesByName("usable").length > 0);
      return page.evaluate(() => {
        const time = performance.getEntriesByName("usable")[0]?.startTime ?? NaN;
        const scripts = performance
          .getEntriesByType("resource")
          .filter((entry) => entry instanceof PerformanceResourceTiming)
          .filter(({ initiatorType, startTime }) => initiatorType === "script" && startTime < time);
        const bytes = scripts.reduce((sum, { decodedBodySize }) => sum + decodedBodySize, 0);
        return { time, kilobytes: bytes / 1000 };
      });
    });

  return {
    "start to an empty page, ms": async () =>
      (await start(emptyText, { prepare: holdOnlyTab })).time,
    "start to sign-in, ms": async () => (await start(signInText)).time,
    async "start to home"() {
      const { time, kilobytes } = await start(homeText, { signedIn: true });
      return { "start to home, ms": time, "start-up script, KB": kilobytes };
    },
    "of which contract and schemas, KB": async () => (await contractBytes()) / 1000,
    "all of the contract, if it were loaded, ms": contractLoadTime,
  };
}
