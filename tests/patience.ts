import { setImmediate as turn } from "node:timers/promises";
import { vi } from "vitest";

/** While everything else is built and tested beside them, tests wait for longer than a second. */
const patience = { timeout: 20_000 };

const { waitFor, waitUntil } = vi;
vi.waitFor = (check, options) => waitFor(check, Object.assign({}, patience, options));
vi.waitUntil = (check, options) => waitUntil(check, Object.assign({}, patience, options));

if (typeof document !== "undefined") {
  const { configure, getConfig } = await import("@testing-library/react");
  const { asyncWrapper } = getConfig();
  configure({
    asyncUtilTimeout: patience.timeout,
    // React runs a drawing's effects one turn after it, and until then a button that has just been
    // enabled takes no press.
    asyncWrapper: (wait) => asyncWrapper(() => wait().finally(() => turn())),
  });
}
