/*
 * Checks how `upsertEnvAssignments` edits environment file text: which lines count as an
 * assignment, where a new key lands, which line ends result, and which keys and values are
 * refused.
 */
import { expect, test } from "vitest";
import { upsertEnvAssignments } from "./env-file.ts";

test.each([
  ["", "TAG=v2\n"],
  ["A=1\n\n\n", "A=1\n\nTAG=v2\n"],
  ['\uFEFF  export TAG = "v1" # old', "\uFEFFTAG=v2\n"],
  [
    "TAG: v1\n# TAG=v0\nTAG:v0\ntag=v0\nTAG=\nB=2\n",
    "TAG=v2\n# TAG=v0\nTAG:v0\ntag=v0\nTAG=v2\nB=2\n",
  ],
  ['KEY="a\\"\nTAG=inside\n"\n', 'KEY="a\\"\nTAG=inside\n"\n\nTAG=v2\n'],
  ["TAG=`a\nb` # c\nA=1", "TAG=v2\nA=1\n"],
  ["TAG='open\nA=1\n", "TAG=v2\nA=1\n"],
  ["TAG='open\nA='1'\nB=2\n", "TAG=v2\nB=2\n"],
  ["A=1\nTAG=v1\r\nB=2", "A=1\r\nTAG=v2\r\nB=2\r\n"],
])("%j with a new tag is %j", (text, updated) => {
  expect(upsertEnvAssignments(text, { TAG: "v2" })).toBe(updated);
});

test.each(["a b", "$HOME", "a\n", "a".repeat(257)])("the value %j is refused unquoted", (TAG) => {
  // `TAG` comes first in the object, so its value is refused before the bad key is reached.
  expect(() => upsertEnvAssignments("", { TAG, bad: "" })).toThrow(
    /^Refusing to write the value of TAG\.$/,
  );
  // The key is checked ahead of its value.
  expect(() => upsertEnvAssignments("", { bad: TAG })).toThrow(
    "Refusing to write the env key bad.",
  );
});
