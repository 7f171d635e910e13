/*
 * Turns a tool call into a sentence in the reader's language. describeToolCall first sorts the
 * call into a kind, using the known apps; toolDisplayText then picks the template for that kind
 * and fills it with words translated on their own. activityLabel adds the app for its icon. Stop
 * texts take a separate path: they are parsed for their numbers and names and then written anew.
 */
import type { ToolCallRef } from "#contract/messages/tool-refs.ts";
import { t as translate, type Translate } from "#i18n/t.ts";
import { parseLoopGuardStopText, parseToolBudgetStopText } from "#shared/runs/stop-texts.ts";
import type { ToolAction } from "#shared/tools/tool-action.ts";
import {
  describeToolCall,
  type ToolApp,
  type ToolCallDisplay,
  toolDisplayApp,
} from "#shared/tools/tool-calls.ts";
import {
  BUILTIN_TOOL_PHRASES,
  COMPOSIO_PHRASES,
  TOOL_OBJECT_MESSAGES,
  TOOL_VERB_MESSAGES,
} from "./tool-phrases.ts";

export { TOOL_OBJECT_MESSAGES, TOOL_VERB_MESSAGES } from "./tool-phrases.ts";

/**
 * The names in braces must match the keys passed to t. In "more", the action is a sentence that
 * has already been translated.
 */
const texts = {
  action: "Using {app} to {verb} {object}",
  more: "{action} and {count} more",
  named: "Using {name}",
  server: "Using {server}: {tool}",
  toolBudget: "Stopped: more than {count} tool calls in one turn.",
  loopGuard:
    "I got stuck calling {tool} with the same input {count} times in a row without making progress, so I stopped early. Try rephrasing this, or ask me to try a different approach.",
};

/** All that this file gives to `t`. */
export const TOOL_DISPLAY_MESSAGES: readonly string[] = [
  ...Object.values(BUILTIN_TOOL_PHRASES).flatMap(({ text, withDetail }) =>
    withDetail === undefined ? [text] : [withDetail, text],
  ),
  ...Object.values(COMPOSIO_PHRASES),
  ...Object.values(TOOL_VERB_MESSAGES),
  ...Object.values(TOOL_OBJECT_MESSAGES),
  ...Object.values(texts),
];

export interface ActivityLabel {
  text: string;
  /** Its icon stands beside the text. */
  app?: ToolApp;
}

/** What a bot is doing right now. */
export function activityLabel(
  activity: { text: string; tool?: ToolCallRef | undefined },
  apps: readonly ToolApp[],
  t: Translate = translate,
): ActivityLabel {
  // Without a tool, the activity's own text is shown untranslated and no app goes with it.
  if (!activity.tool) return { text: activity.text };
  const display = describeToolCall(activity.tool, apps);
  const app = toolDisplayApp(display);
  return { text: toolDisplayText(display, t), ...(app && { app }) };
}

/** Whether the label of a tool may change once the apps of the space are known. */
export function mayNameApp(tool: ToolCallRef): boolean {
  // Described with no apps at all: a kind that is settled even so won't change when they load, so
  // there is no need to wait for them.
  const { kind } = describeToolCall(tool, []);
  return kind === "app_action" || kind === "app" || kind === "unknown";
}

/** The words of an action in the reader's language, for the templates that take them. */
export const actionWords = ({ verb, object }: ToolAction, t: Translate) => ({
  verb: t(TOOL_VERB_MESSAGES[verb]),
  object: t(TOOL_OBJECT_MESSAGES[object]),
});

/**
 * Counts the actions beyond the one named: three actions give 2, and a single one gives 0 and
 * leaves the sentence alone.
 */
const withMore = (action: string, more: number, t: Translate) =>
  more > 0 ? t(texts.more, { action, count: more }) : action;

export function toolDisplayText(display: ToolCallDisplay, t: Translate = translate): string {
  switch (display.kind) {
    case "builtin": {
      const { text, withDetail } = BUILTIN_TOOL_PHRASES[display.tool];
      const { detail } = display;
      // Both the phrase and the call must have a detail. "plan.md" gives "Reading plan.md"; a call
      // without one falls back to "Reading a file".
      return withDetail && detail ? t(withDetail, { detail }) : t(text);
    }
    case "composio":
      return t(COMPOSIO_PHRASES[display.meta]);
    case "app_action": {
      const action = t(texts.action, { app: display.app.name, ...actionWords(display, t) });
      return withMore(action, display.more, t);
    }
    case "app":
      return withMore(t(texts.named, { name: display.app.name }), display.more, t);
    case "mcp": {
      const { server, tool, verb, object } = display;
      // A server stands where an app would. Unless both words are known, the tool's own name is
      // shown, as in "Using files: frobnicate".
      return verb && object
        ? t(texts.action, { app: server, ...actionWords({ verb, object }, t) })
        : t(texts.server, { server, tool });
    }
    case "unknown":
      break;
  }
  return t(texts.named, { name: display.name });
}

/** The server ends a reply that runs in circles in English; here it is in the reader's language. */
export function botStopText(text: string, t: Translate = translate): string | undefined {
  // Undefined at the end tells the caller that this is no stop text and should be shown as it
  // came.
  const budget = parseToolBudgetStopText(text);
  if (budget) return t(texts.toolBudget, { count: budget.limit });
  const loop = parseLoopGuardStopText(text);
  // The parsed fields fill the template by name, so they must include the tool and the count.
  return loop && t(texts.loopGuard, { ...loop });
}
