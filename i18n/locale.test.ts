/*
 * Runs the choice, storage and switching of the language through the real queue and tables, with
 * the device mocked where a test needs it. The tests share module state: `beforeEach` clears the
 * active language and the stored choice, but tables once loaded stay loaded. The test of a failing
 * table therefore needs a language that no earlier test has loaded.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { deviceLocale } from "#platform/device/locale.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import { appState } from "#platform/runtime/app-state.ts";
import { appUpdates } from "#platform/runtime/updates.ts";
import { cronLabels } from "./cron-labels.ts";
import {
  bootstrapI18n,
  dateLocaleForUi,
  followDeviceLanguage,
  resetI18n,
  resolveUiLocale,
  setUiLocale,
  UI_LOCALE_STORAGE_KEY,
} from "./locale.ts";
import { TABLES } from "./messages.ts";
import { getActiveUiLocale, subscribeI18n, t } from "./t.ts";

beforeEach(async () => {
  vi.restoreAllMocks();
  resetI18n();
  await secureStore.remove(UI_LOCALE_STORAGE_KEY);
});

// A stored "fr" beats the device's "de" although there is no table for it, and so ends in English.
test.for([
  [{ deviceLanguage: "zh-Hant-HK" }, "zh-TW"],
  [{ deviceLanguage: "de-AT" }, "de"],
  [{ deviceLanguage: "pt-BR" }, "en"],
  [{ deviceLanguage: "de", envDefault: "ja_JP" }, "ja"],
  [{ deviceLanguage: "de", stored: "fr" }, "en"],
  [{}, "en"],
] as const)("%o gives %s", ([choice, locale]) => {
  expect(resolveUiLocale(choice)).toBe(locale);
});

test("the first start speaks the device's language, the next one what was chosen", async () => {
  vi.spyOn(deviceLocale, "languages").mockReturnValue(["nl-BE"]);
  expect([await bootstrapI18n(), getActiveUiLocale()]).toEqual(["nl", "nl"]);
  // Both are asked for at once. The queue finishes "ru" before it starts "de", so "de" is what
  // stays in storage.
  await Promise.all([setUiLocale("ru"), setUiLocale("de")]);
  // Sets the active language back to English but leaves storage alone, which makes the next
  // bootstrap act like a new start.
  resetI18n();
  expect([await bootstrapI18n(), dateLocaleForUi()]).toEqual(["de", "de"]);
});

test("a device that speaks another language when one comes back is followed", async () => {
  const languages = vi.spyOn(deviceLocale, "languages").mockReturnValue(["nl"]);
  await bootstrapI18n();
  // The mock registers nothing; it only records the listener, which `comeBack` then calls by hand.
  const watch = vi.spyOn(appState, "onChange").mockReturnValue(() => {});
  followDeviceLanguage();
  const comeBack = () => watch.mock.lastCall?.[0]("active");
  languages.mockReturnValue(["ja"]);
  comeBack();
  await vi.waitFor(() => expect(getActiveUiLocale()).toBe("ja"));

  await setUiLocale("de");
  comeBack();
  // This bootstrap queues behind the one that `comeBack` began, so both are done when it answers.
  // The device still says "ja", but the stored "de" wins.
  expect(await bootstrapI18n()).toBe("de");
});

test("storage that fails leaves the device's language", async () => {
  vi.spyOn(secureStore, "read").mockRejectedValue(new Error("locked"));
  vi.spyOn(deviceLocale, "languages").mockReturnValue(["ja"]);
  expect(await bootstrapI18n()).toBe("ja");
});

test("a layout that the device runs from right to left is turned round once", async () => {
  // `forceRightToLeft` writes what `isRightToLeft` reads, so the second change of language finds
  // the direction already right and asks for no other reload.
  let isRightToLeft = true;
  vi.spyOn(deviceLocale, "isRightToLeft").mockImplementation(() => isRightToLeft);
  vi.spyOn(deviceLocale, "forceRightToLeft").mockImplementation((to) => void (isRightToLeft = to));
  const reload = vi.spyOn(appUpdates, "reload").mockResolvedValue();
  await bootstrapI18n();
  await setUiLocale("de");
  // The reload is called from a timer, after `setUiLocale` has settled, hence the wait.
  await vi.waitFor(() => expect(reload).toHaveBeenCalledExactlyOnceWith("ui-direction"));
  expect(isRightToLeft).toBe(false);
});

test("whoever hears of a new language finds its texts there, the added ones too", async () => {
  const heard: string[] = [];
  // "Save" comes from a table and "Use here" from the added texts. Both are read inside the
  // listener, so the new language must be active before listeners run.
  const unsubscribe = subscribeI18n(() => heard.push(`${t("Save")} ${t("Use here")}`));
  await setUiLocale("zh-CN");
  await setUiLocale("en");
  unsubscribe();
  expect(heard).toEqual(["保存 在此使用", "Save Use here"]);
});

test("a table that can't be loaded loses neither the language on the screen nor the choice", async () => {
  const load = vi.spyOn(TABLES, "zh-TW").mockRejectedValue(new TypeError("Failed to fetch"));
  await setUiLocale("de");
  await expect(setUiLocale("zh-TW")).rejects.toThrow("Failed to fetch");
  expect([t("Save"), await bootstrapI18n()]).toEqual(["Speichern", "de"]);

  // Written straight to storage, as if chosen in an earlier launch. The bootstrap falls back to
  // the active English without overwriting it, so once loading works again the next one reaches
  // "zh-TW".
  await secureStore.write(UI_LOCALE_STORAGE_KEY, "zh-TW");
  resetI18n();
  expect(await bootstrapI18n()).toBe("en");
  load.mockRestore();
  expect([await bootstrapI18n(), t("Save")]).toEqual(["zh-TW", "儲存"]);
});

test.for([
  ["de", "Alle 5 Minuten", "Jeden Montag, Mittwoch und Freitag", "Jede Stunde zur Minute 05"],
  ["ja", "5分ごと", "毎週月曜日、水曜日と金曜日", "毎時05分"],
  ["nl", "Elke 5 minuten", "Elke maandag, woensdag en vrijdag", "Elk uur om :05"],
  [
    "ru",
    "Каждые 5 минут",
    "Каждую неделю: понедельник, среда и пятница",
    "Каждый час, на 05-й минуте",
  ],
  ["zh-CN", "每5分钟", "每周一、周三和周五", "每小时的05分"],
] as const)("schedules follow the grammar of %s", async ([locale, ...expected]) => {
  await setUiLocale(locale);
  const labels = cronLabels();
  const { lead, detail } = labels.interval(5, "minutes");
  // The names start with Sunday, so the odd indexes 1, 3 and 5 are Monday, Wednesday and Friday.
  const days = labels.weekdayNames.filter((_, day) => day % 2 === 1);
  expect([`${lead} ${detail}`.trim(), labels.everyDays(days), labels.hourAtMinute(5)]).toEqual(
    expected,
  );
});
