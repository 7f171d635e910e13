import { type ComponentType, createElement } from "react";
import * as ReactNative from "react-native";
import { MAX_FONT_SCALE } from "../theme/tokens.ts";

const capped = Symbol.for("velmorix.cappedText");

interface ScaledProps {
  maxFontSizeMultiplier?: number | undefined;
}

/** React Native's own module, as far as it is changed here. */
interface TextModule {
  Text: ComponentType<ScaledProps>;
  TextInput: ComponentType<ScaledProps>;
}

/**
 * From here on no text is drawn larger than `MAX_FONT_SCALE` allows, unless it says so itself, and
 * text fields are written in where they stand. Called once, before the first screen.
 */
export function capTextScaling(module: TextModule = exportsOf(ReactNative)) {
  const { Text, TextInput } = module;
  if (capped in Text) return;
  replace(module, "Text", Object.assign(withCap(Text), { [capped]: true }));
  replace(module, "TextInput", Object.assign(withCap(TextInput, inPlace), statics(TextInput)));
}

/** The bundler hands out a copy of a module that is none of ES; its default is the real one. */
const exportsOf = (module: TextModule & { default?: TextModule }) => module.default ?? module;

/** On a phone held sideways the keyboard would cover the app with a field of its own. */
const inPlace = { disableFullscreenUI: true };

function withCap(Original: ComponentType<ScaledProps>, defaults?: object) {
  return (props: ScaledProps) =>
    createElement(Original, {
      ...defaults,
      ...props,
      maxFontSizeMultiplier: props.maxFontSizeMultiplier ?? MAX_FONT_SCALE,
    });
}

/** TextInput.State, which others read from it. */
const statics = (component: object) => ("State" in component ? { State: component.State } : {});

/** The module names its components by getters, which an assignment can't change. */
function replace(module: object, name: keyof TextModule, component: unknown) {
  const property = Object.getOwnPropertyDescriptor(module, name);
  if (property?.configurable === false) return;
  Object.defineProperty(module, name, { value: component, configurable: true, enumerable: true });
}

/** Settings rows put their value below the title from here on. */
export const stacksAtTextScale = (fontScale: number) => fontScale >= 1.35;

export const useStackedSettings = () =>
  stacksAtTextScale(ReactNative.useWindowDimensions().fontScale);
