import type { Href } from "expo-router";
import type { ModelChoice } from "#shared/models/choices.ts";
import { createRequestRegistry } from "../request-registry.ts";

export interface ModelPickerRequest {
  title?: string;
  selectedKey: string;
  choices: readonly ModelChoice[];
  /** Providers that can be connected. */
  connectChoices?: readonly ModelChoice[];
  onSelect: (choice: ModelChoice) => void;
  /** Is asked first. A route that it gives takes the picker's place, and `onSelect` isn't called. */
  continueTo?: (choice: ModelChoice) => Href | undefined;
}

export const {
  open: openModelPicker,
  find: modelPickerRequest,
  close: closeModelPicker,
} = createRequestRegistry<ModelPickerRequest>();

/** Answers a request, once. False when there is nothing to answer, as on a second tap. */
export function selectPickerModel(id: string, key: string): boolean | Href {
  const request = modelPickerRequest(id);
  if (!request) return false;
  const { choices, connectChoices = [] } = request;
  const choice = [...choices, ...connectChoices].find((each) => each.key === key);
  if (!choice) return false;
  closeModelPicker(id);
  const route = request.continueTo?.(choice);
  if (route !== undefined) return route;
  request.onSelect(choice);
  return true;
}
