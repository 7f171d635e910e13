/*
 * Checks how a secret's destination is worded, which autofill hints its fields carry, how the
 * editor for login fields behaves, and in which order a sheet with secrets is wiped and closed.
 * The first two are tables over pure functions. The editor is rendered inside a small component
 * that owns its state, and the closing hook runs alone on a fake clock with callbacks that write
 * down their order.
 */
import { act, fireEvent, render, renderHook, screen } from "@testing-library/react";
import { useRef, useState } from "react";
import type { TextInputInstance } from "react-native";
import { afterEach, expect, test, vi } from "vitest";
import { LoginFieldsEditor } from "./login-fields-editor.tsx";
import { loginFieldTraits, secretDestinationLabel, secretFieldTraits } from "./secret-fields.ts";
import { useSecretSheetClose } from "./use-secret-sheet-close.ts";

// Runs after a failed test too, so the fake clock of the last test can't leak into another one.
afterEach(() => vi.useRealTimers());

// A command is named by its variable, so its origin may be empty. The other kinds show the host,
// with a port if there is one, and a text that is no address stays as it is. The last three rows
// are addresses that look like a different host than the one they lead to.
test.each([
  ["command", "", "Command variable $DEPLOY_KEY"],
  ["login", "https://shop.example:8443", "shop.example:8443"],
  ["login", "no address", "no address"],
  ["bearer", "https://аpi.example", "xn--pi-6kc.example"], // the first letter is Cyrillic
  ["header", `https://api.example${"\n".repeat(12)}.evil.example`, "api.example.evil.example"],
  ["basic", "https://api.example@evil.example", "evil.example"],
] as const)("a destination of the kind %s at %j reads %s", (type, origin, label) => {
  expect(secretDestinationLabel({ name: "deploy-key", origin, auth: { type } })).toBe(label);
});

const bearer = { auth: { type: "bearer" } } as const;

// `secretFieldTraits()` has neither purpose nor destination and so asks for a one-time code. With
// `bearer` the purpose is missing too, but the destination alone is enough to rule the code out.
test.each([
  ["a password", secretFieldTraits("password"), "new-password"],
  ["an API key", secretFieldTraits("api_key"), "new-password"],
  ["a code", secretFieldTraits(), "one-time-code"],
  ["a secret for another site", secretFieldTraits(undefined, bearer), "new-password"],
  ["a website's password", loginFieldTraits(true), "new-password"],
  ["a website's user name", loginFieldTraits(false), "off"],
])("a browser fills no password of one's own into the field for %s", (_, traits, expected) => {
  expect(traits.autoComplete).toBe(expected);
});

/**
 * The editor gets its fields from outside, so something has to hold them between events.
 * `onSubmit` receives the values as of the latest render.
 */
function Login({ onSubmit }: { onSubmit: (values: string[]) => void }) {
  // The id differs from the field's position, 0, so mixing up the two would show.
  const [fields, setFields] = useState([{ id: 5, label: "", value: "", hidden: true }]);
  const inputs = useRef<(TextInputInstance | null)[]>([]);
  return (
    <LoginFieldsEditor
      fields={fields}
      onChange={setFields}
      editable
      inputs={inputs}
      onEndEditing={() => {}}
      onSubmit={() => onSubmit(fields.map(({ value }) => value))}
    />
  );
}

// One field and seven more make eight, where "Add field" goes away. Six removals, each of the
// second field, leave two.
test("a login has one to eight fields, and Return leads through those that are left", () => {
  const onSubmit = vi.fn();
  render(<Login onSubmit={onSubmit} />);
  expect(screen.queryByRole("button", { name: "Remove" })).toBeNull();
  for (let added = 0; added < 7; added++) fireEvent.click(screen.getByText("Add field"));
  expect(screen.queryByText("Add field")).toBeNull();
  for (let removed = 0; removed < 6; removed++) {
    fireEvent.click(screen.getAllByRole("button", { name: "Remove" })[1]!);
  }

  const [first, last] = screen.getAllByLabelText("Value");
  fireEvent.change(last!, { target: { value: "secret" } });
  fireEvent.keyDown(first!, { key: "Enter" });
  expect(document.activeElement).toBe(last);
  fireEvent.keyDown(last!, { key: "Enter" });
  // One call in all: Return in the first field only moved the focus, and the field left empty is
  // submitted as well.
  expect(onSubmit.mock.calls).toEqual([[["", "secret"]]]);
});

// An empty field lets the sheet go at the next animation frame, for which 50 ms are plenty. Any
// other text is ignored, so the wait of 500 ms has to run out first, and the frame comes on top:
// 550.
test.each([
  ["as soon as a field says that it is empty", "", 50],
  ["after a while when none does", "still there", 550],
])("a sheet with secrets is wiped first, and closes once: %s", (_, reported, waitMs) => {
  vi.useFakeTimers();
  const steps: string[] = [];
  const note = (step: string) => () => void steps.push(step);
  const { result } = renderHook(() =>
    useSecretSheetClose({ current: [null] }, note("wiped"), note("closed")),
  );
  // An empty field before `close` must not dismiss anything, since the hook is still in its open
  // phase.
  result.current.endEditing("");
  act(() => result.current.close());
  // The second call finds the phase already changed and returns, so "wiped" is noted once.
  result.current.close();
  result.current.endEditing(reported);
  expect(steps).toEqual(["wiped"]);
  vi.advanceTimersByTime(waitMs);
  expect(steps).toEqual(["wiped", "closed"]);
  // In the first case the timer of 500 ms is still pending here. It fires into the closed phase
  // and must not dismiss the sheet again.
  vi.runAllTimers();
  expect(steps).toHaveLength(2);
});
