/*
 * Plays a person who saves a form and leaves before the answer, then checks what later visits
 * find. `saveAndLeave` leaves a save pending and hands back the two ways to end it, while `visit`
 * opens a form of the same name. The forms that were left live in a module-wide map, which the
 * tests share, so what one leaves there could show up in the next.
 */
import { act, renderHook } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { clearSessionToken } from "#client/session/session.ts";
import { alerts } from "#tests/alerts.ts";
import { stack } from "#tests/router.ts";
import { useSavedForm } from "./use-saved-form.ts";

// Vitest lifts these mocks above the imports, so the hook already gets the test router and alerts
// when it loads.
vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const visit = (name: string) => renderHook(() => useSavedForm(name, { text: "" }));

/** Types, saves and leaves. The save then ends as the test wants it. */
function saveAndLeave(
  name: string,
  { text = "typed", makesNew = false, isCancelled = false } = {},
) {
  const { result, unmount } = renderHook(() => useSavedForm(name, { text: "" }, { makesNew }));
  const answer = Promise.withResolvers<void>();
  act(() => result.current.change({ text }));
  let saving: Promise<void> | undefined;
  act(() => void (saving = result.current.save(() => answer.promise)));
  // Comes after the save has begun, because that is what puts the form among those that are kept.
  if (isCancelled) result.current.forget();
  unmount();
  return {
    // Waits for the whole save within `act`, so that the form's last state is in place. The
    // promise resolves even after a refusal, which has become an alert by then.
    refuse: () => act(() => (answer.reject(new Error("Not here")), saving)),
    store: () => act(() => (answer.resolve(), saving)),
  };
}

test("a form that is refused after it was left waits for the next visit, and only for that", async () => {
  await saveAndLeave("skill").refuse();
  expect(alerts).toMatchObject([{ message: "Not here" }]);
  const again = visit("skill");
  // The visit has taken the form off the map but goes on showing its text, so the last visit below
  // begins empty.
  expect(again.result.current).toMatchObject({ fields: { text: "typed" }, isBusy: false });
  expect(visit("another").result.current.fields.text).toBe("");
  again.unmount();
  expect(visit("skill").result.current.fields.text).toBe("");
});

test("one that has been stored or cancelled begins anew", async () => {
  await saveAndLeave("skill").store();
  expect(visit("skill").result.current.fields.text).toBe("");
  // Cancelling took the form off the map during the save, and a refusal doesn't put it back.
  await saveAndLeave("skill", { isCancelled: true }).refuse();
  expect(visit("skill").result.current.fields.text).toBe("");
});

test("whoever comes back during the save finds the form as it is saved, and can't save it twice", async () => {
  const first = saveAndLeave("skill");
  const { result, unmount } = visit("skill");
  // This visit shares the store of the form being saved, so it sees the busy state, and `save`
  // skips its work.
  expect(result.current).toMatchObject({ fields: { text: "typed" }, isBusy: true });
  const twice = vi.fn<() => Promise<void>>();
  await act(() => result.current.save(twice));
  expect(twice).not.toHaveBeenCalled();
  await first.refuse();
  expect(result.current).toMatchObject({ fields: { text: "typed" }, isBusy: false });
  unmount();
  // The refusal came while the form was in view, so it isn't kept for another visit.
  expect(visit("skill").result.current.fields.text).toBe("");
});

test("the next new thing can be written while one is being made", async () => {
  const first = saveAndLeave("skill");
  // With `makesNew` a form that is still being saved is passed over, so this one starts empty.
  const next = renderHook(() => useSavedForm("skill", { text: "" }, { makesNew: true }));
  expect(next.result.current).toMatchObject({ fields: { text: "" }, isBusy: false });
  act(() => next.result.current.change({ text: "next" }));
  await first.refuse();
  // The open form has text of its own, so the refused one isn't put over it and waits for the
  // visit below.
  expect(next.result.current.fields.text).toBe("next");
  next.unmount();
  expect(visit("skill").result.current.fields.text).toBe("typed");
});

test("what is refused goes into the next form that is open, as long as that is empty", async () => {
  const first = saveAndLeave("skill");
  const next = renderHook(() => useSavedForm("skill", { text: "" }, { makesNew: true }));
  await first.refuse();
  // The late end of the save makes the open form look for a refused one. It still equals its fresh
  // fields, so it takes the text over and removes it from the map.
  expect(next.result.current.fields.text).toBe("typed");
  next.unmount();
  expect(visit("skill").result.current.fields.text).toBe("");
});

test.each(["before", "after"])("what is refused %s the same was made is gone", async (order) => {
  const [first, second] = [1, 2].map(() => saveAndLeave("skill", { makesNew: true }));
  if (order === "before") await first!.refuse();
  // Storing removes each kept form of the same name and fields, whether refused already or still
  // on its way. That is why the order doesn't matter.
  await second!.store();
  if (order === "after") await first!.refuse();
  expect(visit("skill").result.current.fields.text).toBe("");
});

test("of several new things on their way, each that is refused comes back", async () => {
  const [first, second, third] = ["one", "two", "three"].map((text) =>
    saveAndLeave("skill", { text, makesNew: true }),
  );
  await first!.refuse();
  await second!.store();
  await third!.refuse();
  // The map keeps the order in which the saves began, and each visit removes the form it shows:
  // first "one", then "three", then nothing is left.
  const texts = [1, 2, 3].map(() => {
    const { result, unmount } = visit("skill");
    unmount();
    return result.current.fields.text;
  });
  expect(texts).toEqual(["one", "three", ""]);
});

test("a form below another screen keeps its text, and nobody else gets it", async () => {
  const { result } = visit("skill");
  act(() => result.current.change({ text: "typed" }));
  // Without focus the refused form isn't taken off the map, just as if the person had left.
  stack.blur();
  await act(() => result.current.save(() => Promise.reject(new Error("Not here"))));
  // The end of the session empties the map; otherwise the next visit would find "typed".
  await clearSessionToken();
  expect(visit("skill").result.current.fields.text).toBe("");
});
