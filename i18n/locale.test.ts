import { beforeEach, expect, test, vi } from "vitest";
import { deviceLocale } from "#platform/device/locale.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import { appUpdates } from "#platform/runtime/updates.ts";
import { cronLabels } from "./cron-labels.ts";
import {
  bootstrapI18n,
  dateLocaleForUi,
  resetI18n,
  resolveUiLocale,
  setUiLocale,
  UI_LOCALE_STORAGE_KEY,
} from "./locale.ts";
import { getActiveUiLocale } from "./t.ts";

beforeEach(async () => {
  vi.restoreAllMocks();
  resetI18n();
  await secureStore.remove(UI_LOCALE_STORAGE_KEY);
});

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
  await Promise.all([setUiLocale("ru"), setUiLocale("de")]);
  resetI18n();
  expect([await bootstrapI18n(), dateLocaleForUi()]).toEqual(["de", "de"]);
});

test("storage that fails leaves the device's language", async () => {
  vi.spyOn(secureStore, "read").mockRejectedValue(new Error("locked"));
  vi.spyOn(deviceLocale, "languages").mockReturnValue(["ja"]);
  expect(await bootstrapI18n()).toBe("ja");
});

test("a layout that the device runs from right to left is turned round once", async () => {
  let isRightToLeft = true;
  vi.spyOn(deviceLocale, "isRightToLeft").mockImplementation(() => isRightToLeft);
  vi.spyOn(deviceLocale, "forceRightToLeft").mockImplementation((to) => void (isRightToLeft = to));
  const reload = vi.spyOn(appUpdates, "reload").mockResolvedValue();
  await bootstrapI18n();
  await setUiLocale("de");
  await vi.waitFor(() => expect(reload).toHaveBeenCalledExactlyOnceWith("ui-direction"));
  expect(isRightToLeft).toBe(false);
});

test("schedules follow the grammar of the language", () => {
  expect(cronLabels("ru").interval(5, "minutes")).toEqual({ lead: "Каждые", detail: "5 минут" });
  expect(cronLabels("ja").everyDays(["a", "b", "c"])).toContain("a、b");
  expect(cronLabels("de").everyDays(["a", "b", "c"])).toContain("a, b");
  expect(cronLabels("ja").interval(5, "hours").lead).toBe("");
  expect(cronLabels("de").hourAtMinute(5)).toContain("05");
});
