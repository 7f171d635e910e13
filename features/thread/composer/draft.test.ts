import { expect, test } from "vitest";
import type { ComposerMentionOption } from "#shared/composer/mentions.ts";
import { createDraft } from "./draft.ts";

const bot = (name: string): ComposerMentionOption => ({ kind: "bot", id: name, name });
const ada = bot("Ada");

function written(text: string, mentions: ComposerMentionOption[] = []) {
  const draft = createDraft();
  for (const mention of mentions) {
    draft.type(`${draft.read().text}@`);
    draft.chooseMention(mention);
  }
  draft.type(text);
  return draft;
}

test.each([
  ["hello @", ""],
  ["a @b", "b"],
  ["@Жан-2", "Жан-2"],
  ["hello@", undefined],
  ["@ada ", undefined],
])("%j asks for mentions that begin with %j", (text, query) => {
  expect(written(text).read().mentionQuery).toBe(query);
});

test("the list follows the caret, also when typing replaces a selection", () => {
  const draft = written("hi @ad there");
  expect(draft.read().mentionQuery).toBeUndefined();
  draft.select({ start: 6, end: 6 });
  expect(draft.read().mentionQuery).toBe("ad");
  draft.select({ start: 0, end: 6 });
  draft.type("@ there");
  expect(draft.read().mentionQuery).toBe("");
});

test("a closed list stays closed until the caret moves or something is typed", () => {
  const draft = written("hi @a");
  draft.closeList();
  draft.select({ start: 5, end: 5 });
  expect(draft.read().mentionQuery).toBeUndefined();
  draft.select({ start: 4, end: 4 });
  expect(draft.read().mentionQuery).toBe("");
});

test("choosing a mention completes it", () => {
  const draft = written("hi @ad");
  draft.chooseMention(ada);
  expect(draft.read()).toMatchObject({
    text: "hi @Ada ",
    selection: { start: 8, end: 8 },
    mentions: [ada],
  });
});

const weekendBot = bot("Weekend Bot");
const weekend: ComposerMentionOption = { kind: "group", id: "weekend", name: "Weekend" };
const backup = (id: string): ComposerMentionOption => ({
  kind: "routine",
  id,
  name: "Backup",
  botId: id,
});
const [first, second] = [backup("first"), backup("second")];

test.each<[string, ComposerMentionOption[], number, string, ComposerMentionOption[]]>([
  ["a name that begins another", [weekendBot, weekend], 22, "@Weekend Bot ", [weekendBot]],
  ["the first of two equal names", [first, second], 8, "@Backup ", [second]],
  ["the second of two equal names", [first, second], 16, "@Backup ", [first]],
  ["one of three", [first, first, second], 24, "@Backup @Backup ", [first, first]],
  ["one between two others", [first, second, first], 16, "@Backup @Backup ", [first, first]],
])("%s no longer counts once it is taken out", (_, chosen, caret, text, left) => {
  const draft = written("", []);
  for (const option of chosen) {
    draft.type(`${draft.read().text}@`);
    draft.chooseMention(option);
  }
  const { text: before } = draft.read();
  draft.select({ start: caret, end: caret });
  draft.type(before.slice(0, caret - 1) + before.slice(caret));
  expect(draft.read()).toMatchObject({ text, mentions: left });
});

test("mentions keep what they stand for when others come before them", () => {
  const draft = written("@");
  draft.chooseMention(first);
  draft.select({ start: 0, end: 0 });
  draft.type("@@Backup ");
  draft.select({ start: 1, end: 1 });
  draft.chooseMention(second);
  draft.type("and @Backup @Backup ");
  expect(draft.read().mentions).toEqual([second, first]);
});

test("equal names keep what they stand for while another mention is written before them", () => {
  const draft = written("@Backup @Backup ", [first, second]);
  draft.select({ start: 0, end: 0 });
  for (const typed of ["@", "@B", "@Ba", "@B"]) {
    draft.type(`${typed}@Backup @Backup `);
    draft.select({ start: typed.length, end: typed.length });
    expect(draft.read().mentions).toEqual([first, second]);
  }
});

test("the group that was chosen first stays the first, wherever it stands", () => {
  const design: ComposerMentionOption = { ...weekend, id: "design", name: "Design" };
  const draft = written("@");
  draft.chooseMention(weekend);
  draft.select({ start: 0, end: 0 });
  for (const typed of ["@", "@D", "@De"]) {
    draft.type(`${typed}@Weekend `);
    draft.select({ start: typed.length, end: typed.length });
  }
  draft.chooseMention(design);
  draft.type("@Design and @Weekend ");
  expect(draft.read().mentions).toEqual([weekend, design]);
});

test("one backspace behind a mention takes it whole, one inside it a letter", () => {
  const draft = written("@Ada Lee @Ada x", [bot("Ada Lee"), ada]);
  draft.type("@Ada Lee @Ada ");
  draft.type("@Ada Lee @Ada");
  expect(draft.read()).toMatchObject({ text: "@Ada Lee ", selection: { start: 9, end: 9 } });
  draft.select({ start: 3, end: 3 });
  draft.type("@Aa Lee ");
  expect(draft.read()).toMatchObject({ text: "@Aa Lee ", mentions: [], selection: undefined });
});

test("the Delete key leaves the caret, and the mention before it, where they are", () => {
  const draft = written("hi @adxx");
  draft.select({ start: 6, end: 6 });
  draft.type("hi @adx");
  draft.type("hi @ad");
  expect(draft.read().mentionQuery).toBe("ad");

  const spaced = written("@Ada  there", [ada]);
  spaced.select({ start: 5, end: 5 });
  spaced.press("Delete");
  spaced.type("@Ada there");
  expect(spaced.read()).toMatchObject({ text: "@Ada there", mentions: [ada] });
});

test("a skill takes the place of what was typed to find it, and ends the slash list", () => {
  const skill = {
    id: "1",
    name: "Plan",
    description: "",
    source: "user",
    readOnly: false,
  } as const;
  const draft = written("/pl");
  expect(draft.read().slashQuery).toBe("pl");
  draft.chooseSkill(skill);
  draft.type("/");
  expect(draft.read()).toMatchObject({ text: "/", skill, slashQuery: undefined });
  draft.removeSkill();
  draft.type("/a\n");
  expect(draft.read().slashQuery).toBeUndefined();
});

test.each([
  ["a caret at the end goes on to the new end", 4, "Note", 12],
  ["one in the middle stays", 2, "Note", 2],
  ["one behind what is being written stays", 4, "Notes", 5],
])("when a dictated text comes, %s", (_, caret, typedMeanwhile, expected) => {
  const draft = written("Note");
  draft.select({ start: caret, end: caret });
  const isWriting = draft.noteWriting();
  if (typedMeanwhile !== "Note") draft.type(typedMeanwhile);
  draft.append("and two", isWriting());
  const selection = { start: expected, end: expected };
  expect(draft.read()).toMatchObject({ text: `${typedMeanwhile} and two`, selection });
});
