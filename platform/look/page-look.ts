import type { TextStyle, ViewStyle } from "react-native";

/** What a phone shows by itself and a page is taught by its style sheet: see the browser's form. */

/** Keeps the ripple of a press inside the shape that was pressed. */
export const pressShape: ViewStyle = { overflow: "hidden" };

/** Goes onto whatever shows no feedback when pressed, such as the backdrop of a sheet. */
export const withoutPressLook: object = {};

/** Goes onto text that is pressed like a link. */
export const textPressLook: object = {};

/** Goes onto a button that is known by its fill alone: forced colours take that away. */
export const filledLook: object = {};

/** For the titles of headers, to which the navigation gives a font of its own in a browser. */
export const headerFont: TextStyle = {};
