import { expect, test } from "vitest";
import { writtenLanguage } from "./written-language.ts";

test.each([
  ["Guten Tag, how are you?", "en", undefined],
  ["今日は東京で雨です。", "en", "ja-JP"],
  ["今日は東京で雨です。", "zh", "ja-JP"],
  ["了解", "ja", undefined],
  ["这部电影的日文名字里有一个“の”，中文名字里当然没有。", "zh", undefined],
  ["我用 TypeScript 写了一个 React 组件。", "en", "zh-CN"],
  ["东京 (Tokyo) is the capital of Japan.", "en", undefined],
  ["Добрый день!", "en", "ru-RU"],
  ["Добрий день!", "uk", undefined],
  ["Қайырлы таң!", "kk", undefined],
  ["Καλημέρα!", "en", "el-GR"],
  ["안녕하세요", "ja", "ko-KR"],
  ["42!", "en", undefined],
])("%s, for somebody who reads %s, is in %s", (text, own, language) => {
  expect(writtenLanguage(text, own)).toBe(language);
});
