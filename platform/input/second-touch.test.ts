import { beforeEach, expect, test } from "vitest";
import { forgetFirstHalf, isStraySecondHalf } from "./second-touch.ts";

type View = Extract<Parameters<typeof isStraySecondHalf>[0]["target"], object>;

const view = (props = {}, parentElement: View | null = null, tagName = "RN:View"): View => ({
  tagName,
  textContent: "",
  parentElement,
  __internalInstanceHandle: { stateNode: { canonical: { currentProps: props } } },
});

const button = (accessibilityLabel: string, parent: View | null = null) =>
  view({ accessibilityLabel, onClick() {} }, parent);

const tap = (target: View, timestamp: number, pageX = 100) =>
  isStraySecondHalf({ target, nativeEvent: { pageX, pageY: 100, timestamp } });

beforeEach(forgetFirstHalf);

const send = button("Send");
const call = button("Call");
const dialog = view({}, null, "RN:ModalHostView");

test.each([
  ["what came to stand there", send, call, 200, 100, true],
  ["what came to stand where nothing was", view(), call, 200, 100, true],
  ["the same control, beside its label", view({}, send), send, 200, 110, false],
  ["another control a moment later", send, call, 400, 100, false],
  ["the next control", send, call, 200, 144, false],
  ["a dialog, whose places begin elsewhere", send, button("OK", dialog), 200, 300, true],
])("the second tap hits %s", (_, first, second, afterMs, x, isStray) => {
  expect(tap(first, 1000)).toBe(false);
  expect(tap(second, 1000 + afterMs, x)).toBe(isStray);
});

test("a control with another name is another one", () => {
  const props = { accessibilityLabel: "Stop", onClick() {} };
  const circle = view(props);
  tap(circle, 1000);
  props.accessibilityLabel = "Call";
  expect(tap(circle, 1200)).toBe(true);
});

test("a third tap belongs to the first, too, and a tap after a drag to nothing", () => {
  tap(send, 1000);
  expect(tap(call, 1300)).toBe(true);
  expect(tap(call, 1600)).toBe(true);
  forgetFirstHalf();
  expect(tap(call, 1700)).toBe(false);
});
