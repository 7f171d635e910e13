import { expect, test } from "vitest";
import { showAddress, showHiddenCharacters } from "./hidden-characters.ts";

test.each([
  ["Invoice_2026_\u202Efdp.exe", "Invoice_2026_⟨U+202E⟩fdp.exe"],
  ["rm\uFE00 \u{E0101}-rf\u3164~", "rm⟨U+FE00⟩ ⟨U+E0101⟩-rf⟨U+3164⟩~"],
  [`ls${"\u2800".repeat(900)}| sh`, "ls⟨U+2800 × 900⟩| sh"],
  [`ls${"\u{E0041}".repeat(3)}`, "ls⟨U+E0041 × 3⟩"],
  [`ls${"\n \u00A0".repeat(60)}\nrm`, "ls\n⟨↵ × 60⟩\nrm"],
  [`ls${"\u00A0".repeat(900)}| sh`, "ls⟨␣ × 900⟩| sh"],
  [`a${"\u0301".repeat(31)}`, `a${"\u0301".repeat(30)}\u200A\u0301`],
  ["a\n\n\nb", "a\n\n\nb"],
  ["if a:\r\n\tb()\r\n", "if a:\n\tb()\n"],
])("%j reads %j", (text, shown) => {
  expect(showHiddenCharacters(text)).toBe(shown);
});

test.each([
  ["emoji", "👩🏽‍💻 ❤️ 🏳️‍🌈 1️⃣ #️⃣ \u{1F3F4}\u{E0067}\u{E0062}\u{E0073}\u{E0063}\u{E0074}\u{E007F}"],
  ["Persian and Arabic", "می\u200Cخواهم ١٤٤٥ه\u200D"],
  ["Bengali and Malayalam", "র\u200D্যাব അവന്\u200D"],
  ["Khmer", "ភាសា\u200Bខ្មែរ"],
  ["Japanese", "辻\u{E0100}さん"],
])("%s stays as it is", (_, text) => {
  expect(showHiddenCharacters(text)).toBe(text);
});

test("an address begins with its true host", () => {
  const disguised = "https://calendar.google.com:443@evil.example/mcp?a=b";
  expect(showAddress(disguised)).toBe("evil.example/mcp?a=b");
  expect(showAddress("npx \u202Eserver")).toBe("npx ⟨U+202E⟩server");
});
