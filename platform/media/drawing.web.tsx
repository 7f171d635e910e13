import type { DrawingProps } from "./drawing.tsx";

export type * from "./drawing.tsx";

/** A browser draws this by itself: the library for the phone would only make the start longer. */
export const Drawing = ({ size, viewBox, paths }: DrawingProps) => (
  <svg aria-hidden width={size} height={size} viewBox={viewBox} style={style}>
    {paths.map((path) => (
      <path key={path.d} {...path} />
    ))}
  </svg>
);

const style = { display: "block", flexShrink: 0 } as const;
