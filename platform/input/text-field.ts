import type { ComponentRef } from "react";
import type { TextInput, TextInputKeyPressEvent, View } from "react-native";

/** A key that the app hears of before the field does anything with it. */
export interface FieldKey {
  name: string;
  /** The field then ignores it. */
  take: () => void;
}

/**
 * What a page has to be taught about a field with a list to choose from. Phones tell of a key only
 * after it did its work, leave the focus where it is when a button is pressed, and let a field of
 * several lines grow by itself. The plain objects are properties for the views that they name.
 */
export interface TextFieldAbilities {
  /** Whether keys move through the list and choose from it. */
  hasListKeys: boolean;
  keyOf: (event: TextInputKeyPressEvent) => FieldKey | undefined;
  /** Whether keys ask to send what was written. Return alone breaks the line. */
  isSendKey: (event: TextInputKeyPressEvent) => boolean;
  /** For the field, while the list is open. */
  withList: (listId: string, rowId: string | undefined) => object;
  list: object;
  listRow: (isHighlighted: boolean) => object;
  /** Whether people write with keys of their own, so that the focus brings up no keyboard. */
  hasKeyboard: () => boolean;
  /** When a field can take the focus after something in a menu was chosen. */
  afterMenuMs: number;
  /** For a field that needs the Escape key itself, which would else close the window around it. */
  keepsEscape: object;
  /** For a button that is pressed while somebody writes. */
  keepsFocus: object;
  /** A style for a field of several lines, with so much space above and below its text. */
  growing: (space: number) => object;
  /** Does what `growing` can't do in some browsers. Call it when the text has changed. */
  fitHeight: (field: ComponentRef<typeof TextInput> | null) => void;
  /** For a text that was added and is drawn. Phones scroll to the caret by themselves. */
  showEnd: (field: ComponentRef<typeof TextInput> | null) => void;
  /** With an end, the text up to there is selected. */
  setCaret: (field: ComponentRef<typeof TextInput> | null, place: number, end?: number) => void;
  /** Scrolls the list as far as needed. */
  showRow: (row: ComponentRef<typeof View> | null) => void;
}

export const textField: TextFieldAbilities = {
  hasListKeys: false,
  keyOf: () => undefined,
  isSendKey: () => false,
  withList: () => ({}),
  list: {},
  listRow: () => ({ accessibilityRole: "button" }),
  hasKeyboard: () => false,
  afterMenuMs: 350, // before that the keyboard stays down
  keepsEscape: {},
  keepsFocus: {},
  growing: (paddingVertical) => ({ paddingVertical }),
  fitHeight: () => {},
  showEnd: () => {},
  setCaret: (field, place, end = place) => field?.setSelection(place, end),
  showRow: () => {},
};
