/*
 * Serves a person's skills: lists them, looks them up, and creates, changes and removes the ones
 * that may be written. Reading goes through one merged list of the built-in skill and the stored
 * rows, while writing touches the table alone. A new or changed skill first passes through
 * textsOf, which settles its markdown and the fields in it, and then through save, which checks
 * the name before it stores the row.
 */
import type { AgentSkill, CreateAgentSkillInput } from "#contract/work/skills.ts";
import { findSkillByName, mergeBuiltinSkills } from "#shared/server/skills/catalog.ts";
import { buildSkillMd, parseSkillMd } from "#shared/server/skills/skill-md.ts";
import { type Context, notFound, ok, type Procedures, refuse, type Service } from "../context.ts";
import { type AccountItem, accountItems, newAccountItem } from "../integrations/account-items.ts";
import type { Store } from "../store.ts";

export const storedSkills = (store: Store) =>
  accountItems<AgentSkill & AccountItem>(store, "skill");

/**
 * Keeps the given string beside the parsed fields, so that the text itself is stored and not one
 * rebuilt from its parts. A text that can't be parsed is refused with the parser's own message.
 */
function read(content: string) {
  const parsed = parseSkillMd(content);
  return "error" in parsed ? refuse(parsed.error) : { ...parsed, content };
}

/** A whole text is kept byte for byte. Single fields take their places in the earlier text. */
function textsOf({ content, ...fields }: CreateAgentSkillInput, earlier?: string) {
  // A field that the change leaves out falls back to the earlier text, and for a new skill to an
  // empty one.
  const base = earlier === undefined ? { name: "", description: "", body: "" } : read(earlier);
  const { name = base.name, description = base.description, body = base.body } = fields;
  // A whole text wins over single fields. Otherwise the spread of base carries along what else the
  // parser found in the earlier text. The result is parsed again, so the name and description
  // returned are those that stand in the content.
  const skill = read(content ?? buildSkillMd({ ...base, name, description, body }));
  return { name: skill.name, description: skill.description, content: skill.content };
}

/**
 * Goes through textsOf like a written skill, once, when the module loads. A text that didn't parse
 * would stop the import.
 */
const builtin: AgentSkill = {
  id: "builtin-daily-brief",
  ...textsOf({
    name: "daily-brief",
    description: "Sums up the day ahead.",
    body: "1. Read today's events and unread mail.\n2. Name the three things that matter most.\n",
  }),
  source: "builtin",
  readOnly: true,
  createdAt: new Date(0).toISOString(),
  updatedAt: new Date(0).toISOString(),
};

/** The skills that a person has written, those of their plugins and a built-in one. */
export function skills({ store }: Service) {
  const table = storedSkills(store);
  const list = (context: Context) => mergeBuiltinSkills([builtin], table.listFor(context));

  function findWritable(context: Context, skillId: string) {
    const skill = list(context).find(({ id }) => id === skillId) ?? notFound("This skill");
    // The search in the list comes first because the table's get takes no context. A skill that is
    // listed without a row, such as the built-in one, is refused as unchangeable, whereas an
    // unknown id has already ended as not found.
    const row = table.get(skill.id);
    return row && !row.readOnly ? row : refuse("This skill can't be changed.");
  }

  /** A skill is called by its name, so two can't share one. */
  function save(context: Context, skill: AgentSkill & AccountItem) {
    // The skill itself is left out, or an update that keeps the name would clash with its own row.
    const others = table.listFor(context).filter(({ id }) => id !== skill.id);
    if (findSkillByName(others, skill.name)) refuse("A skill with this name exists already.");
    return table.save(skill);
  }

  return {
    agentSkills: {
      list: ({ context }) => list(context),
      // The id wins. The name is tried only when no skill in the list has that id.
      get: ({ input: { skillId, name = "" }, context }) =>
        list(context).find(({ id }) => id === skillId) ??
        findSkillByName(list(context), name) ??
        notFound("This skill"),
      create({ input, context }) {
        const texts = textsOf(input);
        return save(context, {
          ...newAccountItem(context),
          ...texts,
          source: "user",
          readOnly: false,
        });
      },
      update({ input: { skillId, ...change }, context }) {
        const skill = findWritable(context, skillId);
        const updatedAt = new Date().toISOString();
        // The order of the spreads matters: the new texts cover those of the row, while its id,
        // source and creation time carry over.
        return save(context, { ...skill, ...textsOf(change, skill.content), updatedAt });
      },
      remove({ input, context }) {
        table.remove(findWritable(context, input.skillId).id);
        return ok;
      },
    },
  } satisfies Procedures;
}
