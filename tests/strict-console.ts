import browserConsole from "node:console";
import { format } from "node:util";
import { isNetworkFailure } from "#shared/net/failures.ts";

/**
 * An unexpected error on the console fails the run whenever it comes, also after its test, and is shown
 * with the line that wrote it. A test that expects one mocks `console.error`.
 */
console.error = (...parts: unknown[]) => {
  // The service answers when it likes, so that no `act` can await each update.
  const isUpdate = String(parts[0]).includes("not wrapped in act(");
  if (!isUpdate) void Promise.reject(new Error(format(...parts)));
};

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
