import type { DrawingProps, VectorPictureProps } from "./drawing.tsx";

export type * from "./drawing.tsx";

/** A browser draws this by itself: the library for the phone would only make the start longer. */
export const Drawing = ({ size, viewBox, paths }: DrawingProps) => (
  <svg aria-hidden width={size} height={size} viewBox={viewBox} style={style}>
    {paths.map((path) => (
      <path key={path.d} {...path} />
    ))}
  </svg>
);

/** As an image it is one element of the page, and a browser reads equal ones only once. */
export const VectorPicture = ({ size, markup }: VectorPictureProps) => (
  <img
    alt=""
    src={`data:image/svg+xml,${encodeURIComponent(markup)}`}
    width={size}
    height={size}
    draggable={false}
    style={style}
  />
);

const style = { display: "block", flexShrink: 0 } as const;
