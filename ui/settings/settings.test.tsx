/*
 * Renders groups, rows and switches into a DOM and checks what a browser is told of them: roles,
 * states and text.
 */
import { fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { SettingsGroup } from "./settings-group.tsx";
import { SettingsRow } from "./settings-row.tsx";
import { SettingsSwitch } from "./settings-switch.tsx";

// Neither `null` nor a bare string counts as a row, and without rows the label and the footer are
// left out too.
test("a group without rows draws nothing", () => {
  const { container } = render(
    <SettingsGroup label="General" footer="Note">
      {null}
      {"text"}
    </SettingsGroup>,
  );
  expect(container.textContent).toBe("");
});

test("a row is a button only when it can be pressed, and tells a browser its state", () => {
  const onPress = vi.fn<() => void>();
  render(
    <SettingsGroup>
      <SettingsRow title="Plain" />
      <SettingsRow title="Open" onPress={onPress} accessibilityState={{ expanded: true }} />
      <SettingsRow
        title="German"
        onPress={onPress}
        accessibilityRole="radio"
        accessibilityState={{ selected: true }}
      />
    </SettingsGroup>,
  );
  const button = screen.getByRole("button", { expanded: true });
  fireEvent.click(button);
  // Both pressable rows share this mock, so one call also means that the click did not reach the
  // radio row.
  expect(onPress).toHaveBeenCalledOnce();
  // For a radio, `selected` has to arrive as checked, the state that browsers know for this role.
  expect(screen.getByRole("radio", { checked: true }).textContent).toBe("German");
});

test("a switch asks for the opposite and waits for it", () => {
  const onChange = vi.fn<(value: boolean) => void>();
  render(<SettingsSwitch label="Sounds" value={false} onChange={onChange} />);
  const control = screen.getByRole("switch", { name: "Sounds" });
  fireEvent.click(control);
  expect(onChange.mock.calls).toEqual([[true]]);
  // `value` is still false because nothing rendered the switch again, so it must not have flipped
  // by itself.
  expect(control.getAttribute("aria-checked")).toBe("false");
});
