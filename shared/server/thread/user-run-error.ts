const internalError = "Internal server error";

const databaseFailure =
  /Invalid `[^`\n]*` invocation|Transaction API error|Transaction already closed|DatabaseNotReachable|Can't reach database server|timeout exceeded when trying to connect|^Connection terminated(?: unexpectedly| due to connection timeout)?\.?$/m;

const stackFrame = /^\s+at .*(?::\d+:\d+\)?|\((?:<anonymous>|native|index \d+)\))$/;

const fileAddress = /file:\/\/\S*/gi;
const filePath = /(?<![\w.:/-])\/(?:[\w.@+-]+\/)+[\w@+-]+\.[a-z]{1,5}(?::\d+){0,2}/gi;

/**
 * What a server stores as the error of a run that ended in an exception: nothing of its database,
 * its files or its code. `databaseClient` is what the names of the database client's errors begin
 * with, where the server has such a client.
 */
export function userRunError(error: unknown, databaseClient = "DriverAdapter"): string {
  const message = error instanceof Error ? error.message : String(error);
  const name = error instanceof Error ? error.name : "";
  const isOfDatabase = (word: string) =>
    word.startsWith(databaseClient) || word.startsWith("DriverAdapter");
  const errorNames = message.match(/\b\w+Error\b/g) ?? [];
  if (isOfDatabase(name) || errorNames.some(isOfDatabase) || databaseFailure.test(message)) {
    return internalError;
  }
  const lines = message.split("\n").filter((line) => !stackFrame.test(line));
  const text = lines.join("\n").replace(fileAddress, "[path]").replace(filePath, "[path]");
  return text.trim() || internalError;
}
