import { flat, type View } from "./fakes/views.ts";

/** A string is the whole name. */
export type Name = string | RegExp;

export function matches(text: string, name: Name) {
  const seen = text.replaceAll("\u200E", ""); // The mark only keeps code in its order.
  return typeof name === "string" ? seen === name : name.test(seen);
}

const asText = (value: unknown) => (typeof value === "string" ? value : undefined);

export const isCompose = (view: View, name: string) =>
  view.name === `ViewManagerAdapter_ExpoUI_${name}`;

/** Without what the person can't see: covered screens, closed menus, headers that aren't drawn. */
export function visible(view: View): View {
  let children = view.children.filter(({ props }) => props["display"] !== "none");
  if (view.name === "RNSScreenStack") children = children.slice(-1);
  if (isCompose(view, "DropdownMenuView") && view.given["expanded"] !== true) {
    children = children.filter(({ given }) => given["slotName"] !== "items");
  }
  // ScreenStackFragment.kt gives a sheet no toolbar.
  const isSheet = view.props["stackPresentation"] === "formSheet";
  children = children.filter(
    ({ name, props }) =>
      name !== "RNSScreenStackHeaderConfig" || !(isSheet || props["hidden"] === true),
  );
  return view.with({ children: children.map(visible) });
}

const rawText = (view: View): string =>
  asText(view.props["text"]) ?? view.children.map(rawText).join("");

/** The text that this view itself draws. */
export function textOf(view: View): string | undefined {
  if (/^RCT(Virtual|Selectable)?Text$/.test(view.name)) return rawText(view).trim();
  if (view.name === "RNSScreenStackHeaderConfig") return asText(view.props["title"]);
  if (view.name === "AndroidTextInput") return asText(view.props["text"]);
  return isCompose(view, "TextView") ? asText(view.given["text"]) : undefined;
}

/** What a view can be found by: its text, its label for screen readers, its placeholder. */
export function namesOf(view: View): string[] {
  const { accessibilityLabel, placeholder } = view.given;
  const label = isCompose(view, "TextFieldView") ? flat(view).map(textOf).find(Boolean) : undefined;
  return [textOf(view), accessibilityLabel, placeholder, label].flatMap(
    (name) => asText(name) || [],
  );
}

export const isNamed = (view: View, name: Name) =>
  namesOf(view).some((each) => matches(each, name));

/** A dialog, sheet or menu in a window of its own. */
export const isWindow = (view: View) =>
  view.handles("onRequestClose") ||
  (view.handles("onDismissRequest") && view.given["expanded"] !== false);

export const isField = (view: View) =>
  (view.name === "AndroidTextInput" && view.given["editable"] !== false) ||
  isCompose(view, "TextFieldView");

/** Each view with those around it, the nearest first. */
export const paths = (view: View, around: View[] = []): [View, ...View[]][] => [
  [view, ...around],
  ...view.children.flatMap((child) => paths(child, [view, ...around])),
];

/** The event by which one of Android's own controls says that it was pressed. */
export function clickOf(view: View): [name: string, event?: object] | undefined {
  const { name, given } = view;
  if (view.handles("onButtonPressed")) return ["topButtonPressed"];
  if (view.handles("onItemPressed")) return ["topItemPressed"];
  if (name === "AndroidSwitch") return ["topChange", { value: given["on"] !== true }];
  const modifiers: { $type: string }[] = Array.isArray(given["modifiers"])
    ? given["modifiers"]
    : [];
  const modifier = modifiers.find(({ $type }) => /^(clickable|selectable)$/.test($type));
  return modifier && ["topGlobalEvent", { payload: [modifier.$type, {}] }];
}

const isDisabled = (view: View) =>
  view.given["enabled"] === false || Object(view.props["accessibilityState"]).disabled === true;

/** The view that would take a press on the first of this path, unless it is disabled. */
export function pressedBy(path: View[]): View | undefined {
  const taker = path.find(
    (view) =>
      clickOf(view) !== undefined ||
      (view.handles("onResponderRelease") && !view.name.includes("Scroll")),
  );
  return taker && !isDisabled(taker) ? taker : undefined;
}
