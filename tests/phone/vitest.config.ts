import { defineConfig } from "vitest/config";

export default defineConfig({
  test: {
    dir: `${import.meta.dirname}/roads`,
    maxWorkers: 2, // each holds a whole app and its server
    testTimeout: 180_000, // other builds and tests run beside these
    reporters: process.env["CI"] ? "verbose" : "default",
  },
});
