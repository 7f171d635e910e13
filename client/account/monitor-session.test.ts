/*
 * Follows the requests for the monitoring configuration while a person signs in and then moves to
 * another server. Each one is noted as its host with its authorization header, so the test can
 * tell which token went where.
 */
import { expect, test, vi } from "vitest";
import { answerRequests } from "#tests/network.ts";
import { startMobileMonitoring } from "../monitoring/start-monitoring.ts";
import { saveSessionToken } from "../session/session.ts";
import { attachSessionToMonitoring } from "./monitor-session.ts";
import { saveApiBase } from "./server-change.ts";

test("each server is asked as the person of the moment", async ({ onTestFinished }) => {
  onTestFinished(() => void vi.unstubAllGlobals());
  const sent = answerRequests(() => Response.json({}));
  const asked = () =>
    sent
      .filter(({ path }) => path === "/api/monitoring/config")
      .map(({ url, headers }) => [new URL(url).host, headers.get("authorization")]);
  await saveApiBase("one.example");
  startMobileMonitoring();
  attachSessionToMonitoring();
  await vi.waitUntil(() => sent.length > 0);
  expect(sent[0]?.path).toBe("/api/monitoring/config");
  await vi.waitFor(() => expect(asked()).toEqual([["one.example", null]]));

  await saveSessionToken("mine");
  await vi.waitFor(() => expect(asked().at(-1)).toEqual(["one.example", "Bearer mine"]));
  await saveApiBase("two.example");
  // `saveApiBase` clears the stored token before it takes over the new address.
  await vi.waitFor(() => expect(asked().at(-1)).toEqual(["two.example", null]));
  // The whole list is searched, since an earlier request with the token would not show in the last
  // entry.
  expect(asked()).not.toContainEqual(["two.example", "Bearer mine"]);
});
