import { createTaskQueue } from "#client/session/task-queue.ts";
import { getActiveUiLocale } from "#i18n/t.ts";
import { files } from "#platform/device/files.ts";
import { deviceLocale } from "#platform/device/locale.ts";
import { deviceSpeech, type DeviceVoice } from "#platform/media/device-speech.ts";
import { asRecord } from "#shared/net/as-record.ts";

const ASSIGNMENTS_FILE = "documents/velmorix-bot-voices.json";

/** Voices that sing, whisper or bleat. */
const NOVELTY_VOICE_NAMES = new Set(
  [
    "albert badnews bahh bells boing bubbles cellos deranged goodnews hysterical",
    "jester junior organ princess ralph superstar trinoids whisper wobble zarvox",
  ].flatMap((names) => names.split(" ")),
);

const DEFAULT_VOICE_LANGUAGES = ["en-us", "de-de", "ru-ru", "zh-cn", "fr-fr", "es-es", "ja-jp"];

export const deviceTag = (): string => deviceLocale.languages()[0] ?? getActiveUiLocale();
const subtags = (tag: string) => tag.toLowerCase().split(/[-_]/);
const deviceLanguage = () => subtags(deviceTag())[0] ?? "";

/** The voices of the device's language that work without a network. */
export async function deviceVoices(): Promise<DeviceVoice[]> {
  const language = deviceLanguage();
  return (await deviceSpeech.voices())
    .filter((voice) => subtags(voice.language)[0] === language)
    .filter((voice) => worksOffline(voice) && !isNovelty(voice))
    .toSorted((one, other) => one.identifier.localeCompare(other.identifier));
}

const worksOffline = ({ identifier, name = "", requiresNetwork, localService }: DeviceVoice) =>
  !requiresNetwork &&
  localService !== false &&
  !/network/i.test(`${identifier} ${name}`) &&
  /-local$/i.test(identifier);

function isNovelty({ identifier, name }: DeviceVoice) {
  const lastPart = (name?.trim() || identifier).split(/[./]/).at(-1) ?? "";
  return NOVELTY_VOICE_NAMES.has(lastPart.toLowerCase().replace(/[^a-z0-9]/g, ""));
}

export function voiceLabel({ identifier, name, language }: DeviceVoice): string {
  const label = /-x-([a-z0-9]+)-/i.exec(identifier)?.[1] ?? (name || identifier);
  return language ? `${label} (${language})` : label;
}

/** Two picks that both read the file before either wrote it would give two bots one voice. */
const oneAtATime = createTaskQueue();

/** The bot's own voice, chosen at its first use. None when the device offers no voice. */
export const voiceForBot = (botId: string): Promise<string | undefined> =>
  oneAtATime(async () => {
    const voices = await deviceVoices();
    if (voices.length === 0) return undefined;
    const { [botId]: stored, ...others } = readAssignments();
    const known = voices.find(({ identifier }) => identifier === stored);
    if (known) return known.identifier;
    const used = new Set(Object.values(others).map(String));
    const choice = pickUnusedVoice(bestVoices(voices, used), used, botId);
    assign(botId, choice);
    return choice;
  });

export const setVoiceForBot = (botId: string, identifier: string): Promise<void> =>
  oneAtATime(async () => assign(botId, identifier));

/** Each wish narrows the list only when some voice fulfils it. */
function bestVoices(voices: DeviceVoice[], used: ReadonlySet<string>): string[] {
  const [language, ...rest] = subtags(deviceTag());
  const region = rest.find((subtag) => /^([a-z]{2}|\d{3})$/.test(subtag));
  const usual = DEFAULT_VOICE_LANGUAGES.find((tag) => subtags(tag)[0] === language);
  const isExact = (voice: DeviceVoice) =>
    voice.language.toLowerCase() === deviceTag().toLowerCase() ||
    (region !== undefined && subtags(voice.language).slice(1).includes(region));
  const wishes: ((voice: DeviceVoice) => boolean)[] = [
    voices.some(isExact) ? isExact : (voice) => voice.language.toLowerCase() === usual,
    ({ identifier }) => !used.has(identifier),
    ({ quality }) => quality === "Enhanced" || quality === "Premium",
  ];
  return wishes
    .reduce((left, wish) => (left.some(wish) ? left.filter(wish) : left), voices)
    .map(({ identifier }) => identifier);
}

/** The bot's id decides where the search begins, so that a bot sounds alike on like devices. */
export function pickUnusedVoice(
  identifiers: readonly string[],
  used: ReadonlySet<string>,
  botId: string,
): string {
  let hash = 0;
  for (const character of botId) hash = (hash * 31 + (character.codePointAt(0) ?? 0)) >>> 0;
  const start = hash % identifiers.length;
  const inTurn = [...identifiers.slice(start), ...identifiers.slice(0, start)];
  return inTurn.find((identifier) => identifier !== "" && !used.has(identifier)) ?? inTurn[0] ?? "";
}

function readAssignments() {
  try {
    return asRecord(JSON.parse(files.readText(ASSIGNMENTS_FILE)));
  } catch {
    return {}; // without a readable file, voices are chosen afresh
  }
}

function assign(botId: string, identifier: string) {
  files.writeText(ASSIGNMENTS_FILE, JSON.stringify({ ...readAssignments(), [botId]: identifier }));
}
