import { expect, test } from "vitest";
import { joinHeard } from "./join-heard.ts";

test.each([
  ["en-US", ["what", "is  the ", "", "time"], "what is the time"],
  ["ko-KR", ["안녕", "하세요"], "안녕 하세요"],
  ["ja-JP", ["四〇", "七二"], "四〇七二"],
  ["zh-CN", ["房间号是40", "72"], "房间号是4072"],
  ["zh-TW", ["打開 React", "Native", "的說明"], "打開 React Native的說明"],
])("in %s, %j make %s", (language, pieces, text) => {
  expect(joinHeard(pieces, language)).toBe(text);
});
