import { expect, test } from "vitest";
import { call, inChat, send } from "../app.ts";
import { pickers } from "../fakes/pickers.ts";
import { system } from "../fakes/system.ts";
import { flat, type View, views } from "../fakes/views.ts";
import { textOf } from "../screen.ts";

const isHeadingAround = ({ props, name }: View) =>
  name === "RCTView" && props["role"] === "heading";

test("a screen reader hears of files, suggestions and calls, and takes no question for a link", async () => {
  const { phone } = await inChat({ hasScreenReader: true });
  const hears = (text: RegExp) =>
    phone.until(String(text), () => system.of(phone).announced.some((each) => text.test(each)));
  pickers.of(phone).next = [{ name: "plan.txt", mimeType: "text/plain", content: "some bytes" }];
  expect(flat(views.of(phone).root()).filter(isHeadingAround)).toEqual([]); // each would be a stop of its own
  await phone.press("Attach file");
  await phone.press("File");
  await hears(/^Attached: plan\.txt$/);
  await phone.press("Remove plan.txt");

  await call(phone);
  await phone.press("This device");
  await phone.sees("Hear a sample");
  await phone.back();
  await call(phone);
  await hears(/^On a call with Ada$/);
  await send(phone, "by hand"); // the call speaks only what it has asked for
  await hears(/^Ada: .*by hand/);
  await phone.press("Mute");
  const unmute = await phone.find((view) => view.props["accessibilityLabel"] === "Unmute");
  expect(Object(unmute.props["accessibilityState"]).selected).toBeUndefined();
  await phone.press("Hang up");

  await phone.type(/^Message/, "/");
  await hears(/^Suggestions: \d+$/);
  await send(phone, "approve");
  await phone.sees("Deny");
  const question = await phone.find((view) => textOf(view)?.endsWith("?") === true);
  expect(question.props["accessibilityRole"]).not.toBe("link");
  await phone.press("Deny");
});
