import type { AnyContractProcedure } from "@orpc/contract";
import { expect, test } from "vitest";
import type { z } from "zod";
import { appContract } from "./app-contract.ts";

function read(procedure: AnyContractProcedure, input: unknown) {
  const schema: z.ZodType = procedure["~orpc"].inputSchema;
  const { data, error } = schema.safeParse(input);
  return error ? error.issues.map(({ path, message }) => `${path.join(".")}: ${message}`) : data;
}

const oneChat = "botId: Provide exactly one of botId or groupId";
const noContent = "text: Provide text or at least one attachment";
const noAnswer = ": Send either an answer or a dismissal";
const answer = { botId: "b", runId: "r", messageId: "m", answer: "" };
const file = { name: "a.txt", mimeType: "text/plain", contentBase64: "YQ==" };
const noTrigger = {
  routineId: "r",
  crons: [],
  webhookEnabled: false,
  githubEnabled: false,
  messageProvider: null,
};
const oneTarget = ": One chat target is required";
const { agentSkills, artifacts, mcp, platform, preferences, routines, runControl, threads, voice } =
  appContract;

test.each([
  { call: threads.get, input: {}, issues: [oneChat] },
  { call: threads.get, input: { botId: "b", groupId: "g" }, issues: [oneChat] },
  { call: threads.subscribe, input: { cursor: -1 }, issues: [oneChat] },
  { call: artifacts.create, input: { ...file, botId: "b", groupId: "g" }, issues: [oneChat] },
  { call: threads.send, input: { botId: "b", text: " \n" }, issues: [noContent] },
  {
    call: threads.send,
    input: { botId: "b", replyQuote: "q" },
    issues: [noContent, "replyQuote: replyQuote requires replyToMessageId"],
  },
  { call: threads.answer, input: answer, issues: [noAnswer] },
  { call: threads.answer, input: { ...answer, dismiss: true, answer: "a" }, issues: [noAnswer] },
  {
    call: threads.answer,
    input: { ...answer, dismiss: true, clientNonce: "n" },
    issues: [noAnswer],
  },
  { call: preferences.update, input: {}, issues: [": Nothing to update"] },
  { call: agentSkills.get, input: { name: "  " }, issues: ["skillId: Provide skillId or name"] },
  {
    call: voice.connect,
    input: { provider: "openai-compatible", baseUrl: " " },
    issues: ["baseUrl: Enter a server URL."],
  },
  { call: voice.connect, input: { provider: "other" }, issues: ["apiKey: Enter an API key."] },
  {
    call: routines.update,
    input: { ...noTrigger, watch: null },
    issues: ["crons: Add a schedule, webhook, GitHub, message, or change trigger"],
  },
  { call: runControl.list, input: { botId: "" }, issues: [oneTarget] },
  { call: runControl.list, input: { botId: "b", groupId: "g" }, issues: [oneTarget] },
])("refuses $input with $issues", ({ call, input, issues }) => {
  expect(read(call, input)).toEqual(issues);
});

test.each([
  { call: threads.get, input: { groupId: "g" } },
  { call: threads.send, input: { botId: "b", text: " ", artifactIds: ["a"] } },
  {
    call: threads.send,
    input: { botId: "b", text: "a", mentions: ["b", { kind: "bot", id: "c" }] },
  },
  { call: threads.answer, input: { ...answer, answer: " " } },
  { call: threads.answer, input: { ...answer, dismiss: true } },
  { call: preferences.update, input: { timezone: null } },
  { call: routines.update, input: noTrigger },
  { call: voice.status, input: undefined },
  { call: mcp.servers.update, input: { id: "s", secret: "x" } },
  { call: runControl.list, input: { botId: "", groupId: "g" } },
  {
    call: platform.saveSettings,
    input: { destructivePurgeEnabled: true, deletionPolicyVersion: null },
  },
])("takes $input", ({ call, input }) => {
  expect(read(call, input)).toEqual(input);
});

test("what is filled in", () => {
  expect(read(appContract.aiConsent.status, undefined)).toEqual({});
  expect(read(appContract.bots.remove, { botId: "b" })).toEqual({
    botId: "b",
    deleteMemories: false,
  });
  expect(read(platform.requests, undefined)).toEqual({});
  expect(read(platform.audit, undefined)).toEqual({ kind: "change" });
  const assignments = [{ serverId: "s" }];
  expect(read(mcp.assignments.replace, { botId: "b", assignments })).toMatchObject({
    assignments: [{ serverId: "s", allowAllTools: true, allowedTools: [] }],
  });
});

test("an invalid configuration of a tool server isn't dropped for the secret beside it", () => {
  const config = {
    transport: "sse",
    slug: "docs",
    name: "Docs",
    endpoint: "https://me:secret@docs.example",
  };
  const input = { id: "s", secret: "x", config };
  expect(read(mcp.servers.update, input)).toEqual([
    "config.endpoint: MCP remote endpoint must be an HTTP(S) URL without credentials or a fragment",
  ]);
  expect(read(mcp.servers.update, { ...input, config: {} })).toHaveLength(1);
});
