import browserConsole from "node:console";
import { format } from "node:util";
import { afterEach } from "vitest";
import { isNetworkFailure } from "#shared/net/failures.ts";

/**
 * The tests' browser writes past the console of the tests. It traces each request that a stopped server
 * cuts off, or that a server refuses, as many tests have it do.
 */
const { error } = browserConsole;
const isRefusal = (part: unknown) =>
  typeof part === "string" && /^[A-Z]+ http\S+ \d+ \(/.test(part);
browserConsole.error = (...parts: unknown[]) => {
  if (!isNetworkFailure(parts[0]) && !isRefusal(parts[0])) error(...parts);
};

const unexpected: string[] = [];
console.error = (...parts: unknown[]) => void unexpected.push(format(...parts));

// What a test expects it takes with `vi.spyOn(console, "error")`.
afterEach(() => {
  const errors = unexpected.splice(0);
  if (errors.length > 0) throw new Error(errors.join("\n"));
});
