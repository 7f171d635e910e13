import browserConsole from "node:console";
import { isNetworkFailure } from "#shared/net/failures.ts";

/**
 * The tests' browser traces each request that a stopped server cuts off, and writes past the console
 * of the tests, so that none is named beside it.
 */
const { error } = browserConsole;
browserConsole.error = (...parts: unknown[]) => {
  if (!isNetworkFailure(parts[0])) error(...parts);
};
