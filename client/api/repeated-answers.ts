import type { ProcedureName } from "#contract/catalogue/procedures.ts";
import type { IdentityLabels } from "#shared/text/display-names.ts";

interface Answer {
  text: string;
  labels: string;
  output: unknown;
}

/** Long, and asked for every few seconds. */
const polled = new Map<ProcedureName, Answer | undefined>([["spaces/list", undefined]]);

/**
 * An answer that is the last poll's, letter for letter, isn't read again. It is then also the same
 * object, so that whoever shows it knows at once that there is nothing new.
 */
export async function readOnce(
  procedure: ProcedureName,
  text: string,
  namedBy: IdentityLabels,
  read: () => Promise<unknown>,
): Promise<unknown> {
  if (!polled.has(procedure)) return read();
  const last = polled.get(procedure);
  const labels = Object.values(namedBy).join("\n");
  if (last?.text === text && last.labels === labels) return last.output;
  const output = await read();
  polled.set(procedure, { text, labels, output });
  return output;
}
