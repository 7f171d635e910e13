import type { FillingPictureProps } from "./filling-picture.tsx";

export type * from "./filling-picture.tsx";

/** As an image, no script in a vector image runs. Its server doesn't learn where it is shown. */
export const FillingPicture = ({ source, label, onLoad, onError }: FillingPictureProps) => (
  <img
    alt={label}
    src={source}
    referrerPolicy="no-referrer"
    onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) =>
      onLoad?.({ width: naturalWidth, height: naturalHeight })
    }
    onError={onError}
    style={{ position: "absolute", inset: 0, width: "100%", height: "100%", objectFit: "contain" }}
  />
);
