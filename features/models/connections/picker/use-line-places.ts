import { useState } from "react";
import { useWindowDimensions } from "react-native";
import type { PickerLine } from "./picker-lines.ts";

export const SECTION_GAP = 20;

/** A little off doesn't show, and isn't worth a render of the list. */
const TOLERANCE = 2;

/** The height of a line whose texts don't wrap. */
function usualHeight({ choice, heading, isFirst, isLast }: PickerLine, fontScale: number) {
  const row = Math.max(52, 24 + (choice.detail ? 42 : 22) * fontScale);
  const above = heading ? 7 + 18 * fontScale : 0;
  return above + row + (isFirst ? 0 : 1) + (isLast ? SECTION_GAP : 0);
}

/** The same row is higher at the edge of a section, where a search can move it. */
const shapeOf = ({ key, isFirst, isLast }: PickerLine) => `${isFirst} ${isLast} ${key}`;

function placesOf(lines: readonly PickerLine[], heightOf: (line: PickerLine) => number) {
  let offset = 0;
  return lines.map((line, index) => {
    const place = { index, offset, length: heightOf(line) };
    offset += place.length;
    return place;
  });
}

/**
 * Where each line stands, also one that was never rendered. Without that a virtual list can't
 * scroll to a row far down. A line of another height than the usual one says so through `onHeight`.
 */
export function useLinePlaces(lines: readonly PickerLine[]) {
  const { fontScale } = useWindowDimensions();
  const [measured, setMeasured] = useState<ReadonlyMap<string, number>>(new Map());
  const heightOf = (line: PickerLine) =>
    measured.get(shapeOf(line)) ?? usualHeight(line, fontScale);

  function onHeight(line: PickerLine, height: number) {
    setMeasured((last) => {
      const known = last.get(shapeOf(line)) ?? usualHeight(line, fontScale);
      // In a browser, the rows of a covered screen have no height.
      if (height === 0 || Math.abs(height - known) <= TOLERANCE) return last;
      return new Map(last).set(shapeOf(line), height);
    });
  }

  return { places: placesOf(lines, heightOf), onHeight };
}
