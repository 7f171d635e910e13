import {
  groupModelChoices,
  type ModelChoice,
  type ModelChoiceSection,
} from "#shared/models/choices.ts";

/** One row of the picker. The first of a section carries the heading. */
export interface PickerLine {
  key: string;
  choice: ModelChoiceSection["data"][number];
  heading: string | undefined;
  isFirst: boolean;
  isLast: boolean;
  /** A provider that is still to be connected. */
  connects: boolean;
}

const linesOf = ({ heading, data }: Omit<ModelChoiceSection, "key">, connects: boolean) =>
  data.map((choice, index): PickerLine => ({
    key: choice.key || "space-default",
    choice,
    heading: index === 0 ? heading : undefined,
    isFirst: index === 0,
    isLast: index === data.length - 1,
    connects,
  }));

export function pickerLines(
  choices: readonly ModelChoice[],
  connectChoices: readonly ModelChoice[],
  search: string,
): PickerLine[] {
  const providers = connectChoices.map((choice) => ({ ...choice, providerLabel: undefined }));
  return [
    ...groupModelChoices(choices, search).flatMap((section) => linesOf(section, false)),
    ...groupModelChoices(providers, search).flatMap((section) => linesOf(section, true)),
  ];
}
