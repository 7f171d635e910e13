import type { SegmentedRowProps } from "./segmented.tsx";

export type * from "./segmented.tsx";

export const isSegmentedRowAvailable = (): boolean => false;

export const SegmentedRow = <Value extends string>(_props: SegmentedRowProps<Value>) => null;
