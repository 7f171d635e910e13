import { afterAll, beforeAll, expect, test } from "vitest";
import type { SpaceGroup } from "#contract/bots/spaces.ts";
import type { Routine } from "#contract/work/routines.ts";
import {
  routineRowDetail,
  routineRowLabel,
  routineSchedule,
  routineStatusLine,
} from "#features/computer/routines/routine-texts.ts";
import {
  computerLabel,
  controlLabel,
  previewPlaceholder,
} from "#features/computer/screen/computer-texts.ts";
import { spaceInboxItems } from "#features/home/inbox/inbox-items.ts";
import { activityPreview } from "#features/home/rows/activity-texts.ts";
import { previewSnippet } from "#features/home/rows/row-texts.ts";
import { searchKindLabel } from "#features/home/search/search-hits.ts";
import { searchSheetRows } from "#features/home/search/search-rows.ts";
import type { InboxItem } from "#features/home/types.ts";
import {
  approvalDetail,
  approvalTitle,
  statusLineText,
} from "#features/messages/presentation/approval-display.ts";
import { previewMessageText } from "#features/messages/presentation/preview-text.ts";
import {
  activityLabel,
  botStopText,
  toolDisplayText,
} from "#features/messages/presentation/tool-display.ts";
import { loadMessages } from "#i18n/messages.ts";
import { activateUiLocale } from "#i18n/t.ts";
import { activityStatusLabel, formatActivityRelativeTime } from "#ui/texts/activity-labels.ts";

beforeAll(async () => {
  await loadMessages("zh-CN");
  activateUiLocale("zh-CN");
});
afterAll(() => activateUiLocale("en"));

const group: SpaceGroup = {
  id: "g",
  spaceId: "s",
  name: "Team",
  members: [],
  preview: "",
  pinned: false,
  sectionId: null,
  unread: false,
  updatedAt: "",
};
const section = { id: "x", name: "Work", position: 0, createdAt: "", updatedAt: "" };
const space = { id: "s", name: "Home", isDefault: true, bots: [], groups: [group] };
const sections = [{ ...space, botSections: [section] }];
const titleOf = (item: InboxItem) => (item.type === "heading" ? item.title : "");
const routine: Routine = {
  id: "r",
  botId: "b",
  name: "News",
  prompt: "",
  crons: ["0 8 * * *"],
  timezone: "Asia/Tokyo",
  active: false,
  notify: false,
  webhookEnabled: false,
  githubEnabled: false,
  messageProvider: null,
  modelProvider: null,
  modelId: null,
  thinkingLevel: null,
  watch: null,
  watchState: null,
  lastRunAt: null,
  nextRunAt: null,
  createdAt: "",
};
const run = { promptSnippet: "", agentMessage: { kind: "unknown" } } as const;
const stuck = "Stopped. This stayed queued without starting.";

test.each<[string, () => string | undefined, string]>([
  ["spaceInboxItems", () => spaceInboxItems(sections).map(titleOf).join(), "Work,未分组,"],
  ["previewSnippet", () => previewSnippet(stuck), "已停止。此任务一直在排队，未能开始。"],
  ["formatActivityRelativeTime", () => formatActivityRelativeTime(new Date()), "刚刚"],
  ["activityStatusLabel", () => activityStatusLabel("queued"), "排队中"],
  [
    "activityPreview",
    () => activityPreview({ ...run, trigger: "bot_message" }),
    "来自另一个智能体的消息",
  ],
  [
    "activityLabel",
    () => activityLabel({ text: "", tool: { name: "shell" } }, []).text,
    "执行命令",
  ],
  ["toolDisplayText", () => toolDisplayText({ kind: "builtin", tool: "shell" }), "执行命令"],
  [
    "botStopText",
    () => botStopText("Stopped: more than 20 tool calls in one turn."),
    "已停止：单轮工具调用超过 20 次。",
  ],
  ["approvalTitle", () => approvalTitle({ kind: "create_space" }, [])?.text, "创建工作区？"],
  [
    "approvalDetail",
    () => approvalDetail({ kind: "fleet_create_group" }, "Members: Bo"),
    "成员：Bo",
  ],
  ["statusLineText", () => statusLineText(stuck), "已停止。此任务一直在排队，未能开始。"],
  ["previewMessageText", () => previewMessageText({ role: "user", blocks: [] }), "消息"],
  ["searchSheetRows", () => searchSheetRows([space], "", [])[0]?.label, "群组"],
  ["searchKindLabel", () => searchKindLabel({ kind: "file" }), "文件"],
  [
    "previewPlaceholder",
    () => previewPlaceholder("suspended", false),
    "电脑正在休眠。请接管控制以唤醒它。",
  ],
  ["controlLabel", () => controlLabel(null, "Ada", "b"), "团队电脑"],
  ["computerLabel", () => computerLabel("dedicated", "Ada"), "Ada 的电脑"],
  ["routineSchedule", () => routineSchedule(routine), "每天 8:00 AM"],
  ["routineStatusLine", () => routineStatusLine(routine), "已暂停, 每天 8:00 AM (Asia/Tokyo)"],
  ["routineRowDetail", () => routineRowDetail(routine, "Asia/Tokyo"), "每天 8:00 AM, 已暂停"],
  ["routineRowLabel", () => routineRowLabel(routine), "News，已关闭"],
])("%s speaks the active language by itself", (_name, call, text) => {
  expect(call()).toBe(text);
});
