import { isRecord, type JsonObject } from "#contract/record.ts";
import { displayName } from "./display-names.ts";
import {
  identitySource,
  identitySourceField,
  mapUnlessSame,
  preserveIdentitySource,
} from "./identity-source.ts";

/** Gives the value to show in place of a stored one, and the same value when nothing changes. */
export type Rewriter = (value: unknown) => unknown;

export const name =
  (label: string): Rewriter =>
  (value) =>
    displayName(typeof value === "string" ? value : null, label);

export const nameOrNull =
  (label: string): Rewriter =>
  (value) =>
    value === null ? null : name(label)(value);

export const list =
  (element: Rewriter): Rewriter =>
  (value) =>
    Array.isArray(value) ? mapUnlessSame(value, element) : value;

/** Starts from the stored values, so that a second pass can show the names in another language. */
export const fields =
  (rewriters: Readonly<Record<string, Rewriter>>): Rewriter =>
  (record) => {
    if (!isRecord(record)) return record;
    let displayed: JsonObject = record;
    for (const [field, rewrite] of Object.entries(rewriters)) {
      if (!Object.hasOwn(record, field)) continue;
      const value = rewrite(identitySourceField(record, field));
      if (value === record[field]) continue;
      if (displayed === record) displayed = { ...record };
      displayed[field] = value;
    }
    return preserveIdentitySource(record, displayed);
  };

export interface BlockLabels {
  bot: string;
  member: string;
  subagent: string;
}

const namesInBlocks = new Map<unknown, { field: string; label: keyof BlockLabels }>([
  ["bot_message_sent", { field: "toBotName", label: "bot" }],
  ["bot_message_received", { field: "fromBotName", label: "bot" }],
  ["subagent", { field: "name", label: "subagent" }],
  ["child_bot", { field: "name", label: "bot" }],
  ["channel_message", { field: "fromLabel", label: "member" }],
]);

/** Unlike other records, a block that should bear a name and has none is given the label. */
export const block =
  (labels: BlockLabels): Rewriter =>
  (value) => {
    const stored = identitySource(value);
    if (!isRecord(value) || !isRecord(stored)) return stored;
    const named = namesInBlocks.get(stored.kind);
    if (named === undefined) return stored;
    const displayed = name(labels[named.label])(stored[named.field]);
    return preserveIdentitySource(value, { ...stored, [named.field]: displayed });
  };
