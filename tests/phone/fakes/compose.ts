/*
 * Supplies the ExpoUI module: state objects that hold one value each, colours, and bottom sheets
 * whose calls finish without moving anything.
 */
import { fake, lenient } from "../device.ts";

/** Android's own controls. Their views need no fake: ../screen.ts knows how they are pressed. */
export const compose = fake((device) => {
  class ObservableState extends device.SharedObject {
    held: unknown;
    constructor({ value }: { value: unknown }) {
      super();
      this.held = value;
    }
    getValue() {
      return this.held;
    }
    setValue({ value }: { value: unknown }) {
      this.held = value;
    }
    /**
     * The listener isn't kept, so a new value is seen only by whoever reads it.
     */
    setOnChange() {}
  }
  const slide = () => device.own(device.soon());
  device.expoModule("ExpoUI", {
    ObservableState,
    getMaterialColors: () => lenient({}, () => "#000000ff"),
    ViewPrototypes: {
      ExpoUI_ModalBottomSheetView: { hide: slide, expand: slide, partialExpand: slide },
    },
  });
});
