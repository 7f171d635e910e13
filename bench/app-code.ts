import { join } from "node:path";
import { createViteServer } from "vitest/node";

const root = join(import.meta.dirname, "..");

/** Runs app code in Node as the tests do: with the browser's form of each ability. */
export async function startAppCode() {
  const vite = await createViteServer({
    root,
    configFile: join(root, "vitest.config.ts"),
    appType: "custom",
    logLevel: "error",
    server: { middlewareMode: true, watch: null, ws: false },
    ssr: { noExternal: [/react-native/, /expo/] },
  });
  return {
    /** The path begins at the repo's root, with a slash. */
    load: (path: string) => vite.ssrLoadModule(path),
    close: () => vite.close(),
  };
}
