import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { setUiLocale } from "#i18n/locale.ts";
import { answerAlert } from "#tests/alerts.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { useSkill } from "./use-skill.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

serviceForEachTest();

const content =
  "---\r\nname:  roses\r\ndescription: Prunes.\r\nwhen:\r\n  month: 3\r\n---\r\nCut. ";

async function open(id: string) {
  const { result } = renderHook(() => useSkill(id));
  await waitFor(() => expect(result.current.content).toBeDefined());
  return result;
}

test("a skill comes back byte for byte, and what is typed survives a change of language", async () => {
  const editor = await open((await rpc("agentSkills/create", { content })).id);
  expect(editor.current).toMatchObject({ title: "roses", content, canSave: false });
  act(() => editor.current.setContent(`${content}Twice.`));
  onTestFinished(async () => {
    await setUiLocale("en");
  });
  await act(() => setUiLocale("de"));
  stack.blur();
  stack.focus();
  await act(() => editor.current.save());
  expect(editor.current).toMatchObject({ content: `${content}Twice.`, canSave: false });
  expect((await rpc("agentSkills/get", { name: "roses" })).content).toBe(`${content}Twice.`);
});

test("a skill that is created or deleted after its screen was left closes no other", async () => {
  const fresh = await open("");
  expect(fresh.current.canSave).toBe(true);
  let saving: Promise<void> | undefined;
  act(() => void (saving = fresh.current.save()));
  stack.blur();
  await act(async () => saving);

  stack.focus();
  const editor = await open((await rpc("agentSkills/get", { name: "my-skill" })).id);
  const removing = editor.current.remove();
  stack.blur();
  await answerAlert("Delete my-skill?", "Delete");
  await act(() => removing);
  expect(stack.steps).toEqual([]);
  expect(await rpc("agentSkills/list")).toMatchObject([{ source: "builtin" }]);
});
