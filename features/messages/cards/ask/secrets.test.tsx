import { fireEvent, render, screen, waitFor } from "@testing-library/react";
import { beforeEach, expect, test, vi } from "vitest";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { show } from "../../bubble/bubble.fixture.tsx";
import type { AnswerMessage } from "../../types.ts";
import { AskBlock } from "./ask-block.tsx";

vi.mock("expo-image", () => ({ Image: "img" }));
vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("react-native-safe-area-context", () => ({ useSafeAreaInsets: () => ({}) }));

// A card that comes right after another answer takes no press at first.
let now = 0;
beforeEach(() => void vi.spyOn(performance, "now").mockReturnValue((now += 10_000)));

const code: MessageBlockOf<"ask"> = { kind: "ask", text: "Your code?", input: "secret" };
const login: MessageBlockOf<"ask"> = {
  ...code,
  credential: { name: "library", origin: "https://example.com", auth: { type: "login" } },
};

const press = (name: string) => fireEvent.click(screen.getByRole("button", { name }));
const field = (label: string) => screen.getByLabelText<HTMLInputElement>(label);
const type = (label: string, value: string) =>
  fireEvent.change(field(label), { target: { value } });

/** Refuses the first answer, in words that give it away. */
const failingOnce = () =>
  vi.fn<AnswerMessage>().mockRejectedValueOnce(new Error("hunter2 is wrong")).mockResolvedValue();

test("a secret is sent as typed and leaves its field at once; a failure doesn't quote it", async () => {
  const onAnswer = failingOnce();
  const message = show([code], { onAnswer });
  type("Code", " hunter2 ");
  press("Save");
  expect(field("Code").value).toBe("");
  expect(onAnswer.mock.calls[0]?.slice(0, 2)).toEqual([message, " hunter2 "]);
  await screen.findByText("Could not send answer");
  expect(document.body.innerHTML).not.toContain("hunter2");

  type("Code", "again");
  press("Save");
  await screen.findByText("Saved");
  expect(screen.queryByRole("alert")).toBeNull();
});

test("no password manager offers a bot the password of the person's own account", () => {
  show([{ ...code, purpose: "password" }]);
  expect(field("Password").autocomplete).toBe("new-password");
});

test("a dismissal that fails can be tried again", async () => {
  const onAnswer = failingOnce();
  const message = show([code], { canDismiss: true, onAnswer });
  press("Dismiss");
  await screen.findByText("Could not send answer");
  press("Dismiss");
  await screen.findByText("Dismissed");
  expect(onAnswer).toHaveBeenLastCalledWith(message, "", undefined, true);
});

test.each([
  ["a code, to anybody", code, {}, ["Save"]],
  ["a code, to whoever started the run", code, { canDismiss: true }, ["Save", "Dismiss"]],
  ["a credential, to anybody", login, {}, []],
  ["a login, to whoever started the run", login, { canDismiss: true }, ["Continue", "Dismiss"]],
  ["a run that no longer waits", code, { canAnswer: false, canDismiss: true }, []],
])("the buttons for %s", (_case, ask, rights, buttons) => {
  show([ask], rights);
  expect(screen.queryAllByRole("button").map(({ textContent }) => textContent)).toEqual(buttons);
});

test("a login is sent once it is complete, and is gone from the sheet when that fails", async () => {
  const onAnswer = failingOnce();
  show([login], { canDismiss: true, onAnswer });
  press("Continue");
  await screen.findByLabelText("Username");
  expect(field("Password").autocomplete).toBe("new-password");
  type("Username", "  ");
  type("Password", "hunter2");
  press("Save");
  expect(onAnswer).not.toHaveBeenCalled();

  type("Username", "ada");
  press("Save");
  await screen.findByText("Could not send answer");
  expect(onAnswer.mock.calls[0]?.slice(1, 3)).toEqual([
    "",
    [
      { label: "Username", value: "ada", hidden: false },
      { label: "Password", value: "hunter2", hidden: true },
    ],
  ]);
  expect([field("Username").value, field("Password").value]).toEqual(["", ""]);

  type("Username", "ada");
  type("Password", "right");
  press("Save");
  await screen.findByText("Saved");
  await waitFor(() => expect(screen.queryByLabelText("Username")).toBeNull());
});

test("a sheet that has come to rest leaves the focus to a password that is being typed", async () => {
  show([login], { canDismiss: true });
  press("Continue");
  await screen.findByLabelText("Username");
  const endSlide = () => {
    for (let part = field("Username").parentElement; part; part = part.parentElement) {
      fireEvent.animationEnd(part);
    }
  };
  endSlide();
  expect(document.activeElement).toBe(field("Username"));
  field("Password").focus();
  endSlide();
  expect(document.activeElement).toBe(field("Password"));
});

test("cancelling empties the fields before the sheet goes", async () => {
  show([{ ...login, loginFields: ["PIN"] }], { canDismiss: true });
  press("Continue");
  const pin = await screen.findByLabelText<HTMLInputElement>("PIN");
  type("PIN", "1234");
  press("Cancel");
  expect([pin.type, pin.value, pin.isConnected]).toEqual(["password", "", true]);
  await waitFor(() => expect(pin.isConnected).toBe(false));
});

test.each([
  ["the card", "Code", { type: "bearer" } as const],
  ["the sheet", "Password", { type: "login" } as const],
])("with another destination, the field and the button in %s are new", async (_, label, auth) => {
  const draw = (origin: string) => (
    <AskBlock
      ask={{ ...code, credential: { name: "library", origin, auth } }}
      canAnswer
      canDismiss
      onAnswer={() => Promise.resolve()}
      onDismiss={() => Promise.resolve()}
      actionProps={{}}
    />
  );
  const { rerender } = render(draw("https://example.com"));
  if (auth.type === "login") press("Continue");
  const save = await screen.findByRole("button", { name: "Save" });
  type(label, "hunter2");
  rerender(draw("https://example.com"));
  expect(screen.getByRole("button", { name: "Save" })).toBe(save);
  expect(field(label).value).toBe("hunter2");
  rerender(draw("https://example.org"));
  expect(screen.getByRole("button", { name: "Save" })).not.toBe(save);
  expect(field(label).value).toBe("");
});
