import type { PictureProps } from "./picture.tsx";

export type * from "./picture.tsx";

/** As an image, no script in a vector image runs. */
export const Picture = ({ source, size, fit, isRound, onError }: PictureProps) => (
  <img
    alt=""
    src={source}
    width={size}
    height={size}
    draggable={false}
    onError={onError}
    style={{ display: "block", flexShrink: 0, objectFit: fit, borderRadius: isRound ? "50%" : 0 }}
  />
);
