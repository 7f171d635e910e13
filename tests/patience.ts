import { vi } from "vitest";

/** While everything else is built and tested beside them, tests wait for longer than a second. */
const patience = { timeout: 20_000 };

const { waitFor, waitUntil } = vi;
vi.waitFor = (check, options) => waitFor(check, Object.assign({}, patience, options));
vi.waitUntil = (check, options) => waitUntil(check, Object.assign({}, patience, options));

if (typeof document !== "undefined") {
  const { configure } = await import("@testing-library/react");
  configure({ asyncUtilTimeout: patience.timeout });
}
