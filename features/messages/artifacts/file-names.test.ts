import { expect, test } from "vitest";
import { artifactCacheFileName, artifactShareFileName } from "./file-names.ts";

const bytes = "application/octet-stream";

test.each([
  ["Quarterly report.PDF", "application/pdf", "Quarterly_report.PDF"],
  ["Quarterly report.PDF ", "application/pdf", "Quarterly_report.pdf"],
  ["chart", "image/png", "chart.png"],
  ["?!", "image/png", "attachment.png"],
  ["a".repeat(200), "text/csv", `${"a".repeat(80)}.csv`],
  [`${"a".repeat(79)}𠮷`, bytes, "a".repeat(79)],
  ["..", bytes, "attachment"],
  ["(..)", bytes, "attachment"],
  ["/..", "x/unknown", "attachment"],
  ["_._.hidden", "x/unknown", "hidden"],
  ["a/../b", bytes, "a_.._b"],
  ["😀".repeat(300), bytes, "attachment"],
])("%s as %s is shared as %s", (name, mimeType, expected) => {
  expect(artifactShareFileName(name, mimeType)).toBe(expected);
});

test("an id never leads out of its folder", () => {
  expect(artifactCacheFileName("../x", "image/png")).toBe("___x.png");
  expect(artifactCacheFileName("", bytes)).toBe("attachment");
});
