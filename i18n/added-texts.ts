import type { TranslatedLocale } from "./locales.ts";

/**
 * New texts go here, each with its six translations; the tables in `tables/` keep their keys. Look
 * there first for a text that will do, and for the words and the tone of each language. Keep the
 * entries in alphabetical order, so that two people's additions seldom meet.
 */
export const ADDED_TEXTS: Readonly<Record<string, Record<TranslatedLocale, string>>> = {
  "Call ended": {
    de: "Anruf beendet",
    ja: "通話が終了しました",
    nl: "Gesprek beëindigd",
    ru: "Звонок завершён",
    "zh-CN": "通话已结束",
    "zh-TW": "通話已結束",
  },
  "Message actions": {
    de: "Nachrichtenaktionen",
    ja: "メッセージの操作",
    nl: "Berichtacties",
    ru: "Действия с сообщением",
    "zh-CN": "消息操作",
    "zh-TW": "訊息操作",
  },
  Messages: {
    de: "Nachrichten",
    ja: "メッセージ",
    nl: "Berichten",
    ru: "Сообщения",
    "zh-CN": "消息",
    "zh-TW": "訊息",
  },
  OK: {
    de: "OK",
    ja: "OK",
    nl: "OK",
    ru: "ОК",
    "zh-CN": "确定",
    "zh-TW": "確定",
  },
  "Options for {name}": {
    de: "Optionen für {name}",
    ja: "{name}のオプション",
    nl: "Opties voor {name}",
    ru: "Параметры: {name}",
    "zh-CN": "{name}的选项",
    "zh-TW": "{name}的選項",
  },
  "Page not found": {
    de: "Seite nicht gefunden",
    ja: "ページが見つかりません",
    nl: "Pagina niet gevonden",
    ru: "Страница не найдена",
    "zh-CN": "找不到页面",
    "zh-TW": "找不到頁面",
  },
  Suggestions: {
    de: "Vorschläge",
    ja: "候補",
    nl: "Suggesties",
    ru: "Подсказки",
    "zh-CN": "建议",
    "zh-TW": "建議",
  },
  "This address leads nowhere.": {
    de: "Unter dieser Adresse gibt es nichts.",
    ja: "このアドレスにページはありません。",
    nl: "Dit adres leidt nergens heen.",
    ru: "По этому адресу ничего нет.",
    "zh-CN": "此地址没有对应的页面。",
    "zh-TW": "這個網址沒有對應的頁面。",
  },
  "This chat can’t be shown.": {
    de: "Dieser Chat kann nicht angezeigt werden.",
    ja: "このチャットは表示できません。",
    nl: "Deze chat kan niet worden weergegeven.",
    ru: "Не удаётся показать этот чат.",
    "zh-CN": "无法显示此聊天。",
    "zh-TW": "無法顯示此聊天。",
  },
  "This message can’t be shown.": {
    de: "Diese Nachricht kann nicht angezeigt werden.",
    ja: "このメッセージは表示できません。",
    nl: "Dit bericht kan niet worden weergegeven.",
    ru: "Не удаётся показать это сообщение.",
    "zh-CN": "无法显示此消息。",
    "zh-TW": "無法顯示此訊息。",
  },
  "To continue with {name}, use the app on your phone.": {
    de: "Um mit {name} fortzufahren, nutze die App auf deinem Smartphone.",
    ja: "{name}で続行するには、スマートフォンのアプリを使用してください。",
    nl: "Gebruik de app op je telefoon om door te gaan met {name}.",
    ru: "Чтобы продолжить через {name}, используйте приложение на телефоне.",
    "zh-CN": "要通过 {name} 继续，请使用手机上的应用。",
    "zh-TW": "若要透過 {name} 繼續，請使用手機上的應用程式。",
  },
  "Use here": {
    de: "Hier verwenden",
    ja: "ここで使用",
    nl: "Hier gebruiken",
    ru: "Открыть здесь",
    "zh-CN": "在此使用",
    "zh-TW": "在這裡使用",
  },
  "Velmorix is open in another tab": {
    de: "Velmorix ist in einem anderen Tab geöffnet",
    ja: "Velmorixは別のタブで開いています",
    nl: "Velmorix is geopend in een ander tabblad",
    ru: "Velmorix открыт в другой вкладке",
    "zh-CN": "Velmorix 已在另一个标签页中打开",
    "zh-TW": "Velmorix 已在另一個分頁中開啟",
  },
};
