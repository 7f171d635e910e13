/*
 * Covers the removal of secrets from whole texts, tool references, nested values and streams, and
 * then the cleaning of values for storage. The stream cases list what each push and the closing
 * finish let out, so they pin when text is released as well as what it says. Streams cut at many
 * sizes are compared with the result for the whole text.
 */
import { describe, expect, test } from "vitest";
import { sanitizeJsonValue } from "../thread/json-text.ts";
import {
  containsSecret,
  redactSecrets,
  redactSecretsAfter,
  redactToolCallRef,
} from "./redaction.ts";
import { createStreamingRedactor } from "./streaming-redactor.ts";

/**
 * Sixteen characters are the least for which one line of a secret with several is protected by
 * itself; "short-line" has ten and stays.
 */
const longLine = "abcdefghijklmnop";

describe("secrets in a text", () => {
  // Finds that overlap share one marker, as "abcd" and "cde" do in "abcde"; those that only touch
  // get one each. The order of the secrets makes no difference, case does, and an empty secret is
  // ignored.
  test.each<[string, string[], string]>([
    ["a key-1 b", ["key-1"], "a [redacted] b"],
    ["abcde", ["abcd", "cde"], "[redacted]"],
    ["abcd", ["ab", "cd"], "[redacted][redacted]"],
    ["aaa", ["aa"], "[redacted]"],
    ["hunter2-extra", ["hunter2-extra", "hunter2"], "[redacted]"],
    ["hunter2-extra", ["hunter2", "hunter2-extra"], "[redacted]"],
    [`re-wrapped: ${longLine}!`, [`x\r\n ${longLine} `], "re-wrapped: [redacted]!"],
    ["short-line", ["x\nshort-line"], "short-line"],
    ["KEY", ["key", ""], "KEY"],
  ])("%s without %j", (text, secrets, expected) => {
    expect(redactSecrets(text, secrets)).toBe(expected);
  });

  test("one that began in what was sent ends without a trace", () => {
    // The secret runs from 4 to 12 in the joined text, and the first 7 characters are already out.
    // The marker therefore replaces only "ret-1".
    expect(redactSecretsAfter("see sec", "ret-1 and secret-1", ["secret-1"])).toBe(
      "[redacted] and [redacted]",
    );
    expect(redactSecretsAfter("secret-1", " ok", ["secret-1"])).toBe(" ok");
  });

  test("a tool goes when its name holds one, else only what holds it", () => {
    const tool = { name: "shell", actions: ["A", "secret"], detail: "echo secret" };
    expect(redactToolCallRef(tool, ["secret"])).toEqual({
      name: "shell",
      actions: ["A"],
      detail: "echo [redacted]",
    });
    expect(redactToolCallRef({ name: "secret_tool" }, ["secret"])).toBeUndefined();
  });

  test("are found anywhere in a value", () => {
    const circular: Record<string, unknown> = {};
    circular["self"] = circular;
    // The number is found because it is compared as text. A circular value can't be written as
    // JSON, so it counts as holding nothing.
    const found = [{ deep: [{ secret1: 0 }] }, [31_415], "a secret1", circular, undefined, null];
    expect(found.map((value) => containsSecret(value, ["secret1", "3141"]))).toEqual([
      true,
      true,
      true,
      false,
      false,
      false,
    ]);
  });
});

const stream = (secrets: string[], ...pieces: string[]) => {
  const redactor = createStreamingRedactor(secrets);
  return [...pieces.map((piece) => redactor.push(piece)), redactor.finish()];
};

describe("a stream", () => {
  // An end that could begin a secret is held back until the next piece or finish settles it. After
  // "aaa" only one letter may go, since "aa" can still become "aab". Half of a surrogate pair
  // waits too, and turns into U+FFFD if its partner never comes.
  test.each<[string[], string[], string[]]>([
    [["secret"], ["my sec", "ret!"], ["my ", "[redacted]!", ""]],
    [["secret"], ["my sec", "tion"], ["my ", "section", ""]],
    [["secret"], ["my sec"], ["my ", "sec"]],
    [["aab"], ["aaa", "b"], ["a", "[redacted]", ""]],
    [[], ["a\uD83D", "\uDE00"], ["a", "\u{1F600}", ""]],
    [[], ["a\uD83D"], ["a", "\uFFFD"]],
  ])("without %j: %j", (secrets, pieces, expected) => {
    expect(stream(secrets, ...pieces)).toEqual(expected);
  });

  test("never lets a part out, however it is cut", () => {
    const secrets = ["tokentoken", "ken-token"];
    const text = "a tokentoken-token b ken-toke token-tokentoken";
    // The longest secret has ten characters, so the sizes run from single characters to pieces
    // that can hold a whole one. In the text the two secrets also overlap.
    for (let size = 1; size < 12; size += 1) {
      const pieces = text.match(new RegExp(`.{1,${size}}`, "g")) ?? [];
      expect(stream(secrets, ...pieces).join("")).toBe(redactSecrets(text, secrets));
    }
  });

  test("forgets what it is told to skip, with the rest of a secret in it", () => {
    const redactor = createStreamingRedactor(["secret"]);
    expect(redactor.push("my sec")).toBe("my ");
    // The held "sec" is dropped, but the redactor still knows that a secret had begun: "ret"
    // disappears without a marker.
    redactor.skip();
    expect(redactor.push("ret!")).toBe("!");
  });
});

test("any value can be stored", () => {
  // Parsing makes "__proto__" an ordinary key, where an object literal would set the prototype.
  // Both broken keys become the same text, so the second gets "#2" and doesn't overwrite the
  // first.
  const value = JSON.parse('{"__proto__": "\\u0000", "a\\ud800": 1, "a\\udc00": [null]}');
  expect(JSON.stringify(sanitizeJsonValue(value))).toBe(
    '{"__proto__":"\uFFFD","a\uFFFD":1,"a\uFFFD#2":[null]}',
  );
  const [date, bytes] = [new Date(0), Uint8Array.of(1)];
  expect(sanitizeJsonValue({ date, bytes })).toEqual({ date, bytes });
});
