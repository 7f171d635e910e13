/*
 * Checks how a text's script, its common English words and the reader's own tag together decide
 * its language.
 */
import { expect, test } from "vitest";
import { writtenLanguage } from "./written-language.ts";

// The quoted kana is 1 of 23 characters, below the share of 0.15, so that text stays Chinese. Two
// Latin words lose to eight Chinese characters in the TypeScript row.
test.each([
  ["Guten Tag, how are you?", "en", undefined],
  ["今日は東京で雨です。", "en", "ja-JP"],
  ["今日は東京で雨です。", "zh-TW", "ja-JP"],
  ["了解", "ja", "ja"],
  ["这部电影的日文名字里有一个“の”，中文名字里当然没有。", "zh-TW", "zh-TW"],
  ["我用 TypeScript 写了一个 React 组件。", "en", "zh-CN"],
  ["东京 (Tokyo) is the capital of Japan.", "en", undefined],
  ["Добрый день!", "en", "ru-RU"],
  ["Добрий день!", "uk", "uk"],
  ["Қайырлы таң!", "kk", "kk"],
  ["Καλημέρα!", "en", "el-GR"],
  ["안녕하세요", "ja", "ko-KR"],
  ["안녕하세요", "ko-KR", "ko-KR"],
  ["Sent.", "ko-KR", undefined],
  ["வணக்கம்", "ta-IN", "ta-IN"],
  ["Bom dia! Como posso ajudar?", "pt-BR", "pt-BR"],
  ["Hi! Write help to see what I can do.", "pt-BR", undefined],
])("%s, for somebody who reads %s, is in %s", (text, own, language) => {
  expect(writtenLanguage(text, own)).toBe(language);
});
