import { fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { ScreenOpenContext } from "../hooks/leaving.ts";
import { FallbackNameDialog, type NameDialogProps } from "./name-dialog.tsx";

const show = (props: Partial<NameDialogProps>) => {
  const asked = { onChange: vi.fn<() => void>(), onSave: vi.fn<() => void>() };
  const onClose = vi.fn<() => void>();
  render(
    <FallbackNameDialog draft="Ada " saving={false} {...asked} onClose={onClose} {...props} />,
  );
  return { ...asked, onClose, field: screen.getByRole("textbox", { name: "Name" }) };
};

test("what was typed is saved as it stands, by the button and by Return", () => {
  const { field, onSave } = show({});
  fireEvent.click(screen.getByRole("button", { name: "Save" }));
  fireEvent.keyDown(field, { key: "Enter" });
  expect(onSave.mock.calls).toEqual([["Ada "], ["Ada "]]);
});

test.each([{ draft: "  " }, { saving: true }])("%j can't be saved", (props) => {
  const { field, onSave } = show(props);
  fireEvent.click(screen.getByRole("button", { name: "Save" }));
  fireEvent.keyDown(field, { key: "Enter" });
  expect(onSave).not.toHaveBeenCalled();
});

test("an error is announced with its field", () => {
  const { field } = show({ error: "Use 80 characters or fewer" });
  expect(screen.getByRole("alert").textContent).toBe("Use 80 characters or fewer");
  expect(field.getAttribute("aria-invalid")).toBe("true");
});

const none = () => {};

const savingWhile = (isScreenOpen: boolean) => (
  <ScreenOpenContext value={isScreenOpen}>
    <FallbackNameDialog draft="Ada" saving onChange={none} onSave={none} onClose={none} />
  </ScreenOpenContext>
);

test("a dialog that can't close while it saves doesn't lie over the next screen", () => {
  const { rerender } = render(savingWhile(true));
  rerender(savingWhile(false));
  expect(screen.queryByRole("textbox")).toBeNull();
  rerender(savingWhile(true));
  expect(screen.getByRole<HTMLInputElement>("textbox").value).toBe("Ada");
});
