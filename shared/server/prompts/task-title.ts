import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { RunTrigger } from "#contract/messages/runs.ts";
import { BOT_MESSAGE_WAKE_CUE } from "./bot-messages.ts";

/** The first words of the line of a prompt that lists connectors. */
export const CONNECTORS_PROMPT_MARKER = "Use these connectors if relevant:";
/** The whole prompt of the run that follows a dismissed request. */
export const DISMISSED_REQUEST_PROMPT = "The user dismissed this request.";

const MAX_TITLE_LENGTH = 300;

export interface TitledTask {
  title?: string | null;
  /** Of the message that started the run. */
  sourceBlocks?: readonly MessageBlock[] | null;
  trigger: RunTrigger;
  routineName?: string | null;
  prompt: string;
}

/** The triggers whose prompt a person wrote. */
const writtenTriggers = new Set<RunTrigger>([
  "user",
  "follow_up",
  "spawn",
  "messaging",
  "reaction",
  "resume",
]);

const triggerLabels: Partial<Record<RunTrigger, string>> = {
  created: "初次打招呼",
  tickets: "处理工单",
  purchase: "跟进购买",
  cloud_agent: "云端代理结果",
  skill: "学习技能",
  webhook: "Webhook 触发",
  call_end: "通话后跟进",
  bot_message: "来自其他 Bot 的消息",
};

const oneLine = (text: string) => text.replace(/\s+/g, " ").trim();

function titleFromBlocks(blocks: readonly MessageBlock[]): string {
  const texts = blocks.flatMap((block) => (block.kind === "text" ? [block.text] : []));
  const text = oneLine(texts.join(" "));
  if (text) return text;
  const received = blocks.find((block) => block.kind === "bot_message_received");
  if (received) return oneLine(`来自 ${received.fromBotName}：${received.text}`);
  return blocks.length > 0 ? "发送了文件" : "";
}

function titleFromTrigger({ trigger, routineName, prompt }: TitledTask): string {
  if (trigger === "routine" && routineName) return `例行任务：${routineName}`;
  if (!writtenTriggers.has(trigger)) return triggerLabels[trigger] ?? "";
  const lines = prompt.split("\n").filter((line) => !line.startsWith(CONNECTORS_PROMPT_MARKER));
  const text = oneLine(lines.join("\n"));
  return text === DISMISSED_REQUEST_PROMPT || text.startsWith(BOT_MESSAGE_WAKE_CUE) ? "" : text;
}

/** What a list of tasks calls a run. The fixed titles are Chinese in every language, on purpose. */
export function taskListTitle(task: TitledTask): string {
  const title =
    oneLine(task.title ?? "") || titleFromBlocks(task.sourceBlocks ?? []) || titleFromTrigger(task);
  return title.slice(0, MAX_TITLE_LENGTH) || "后台任务";
}
