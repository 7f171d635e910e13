import { fake } from "../device.ts";

/** Whether Android would take pictures of the app's window, for screenshots and the app switcher. */
export const screenCapture = fake((device) => {
  const state = { isAllowed: true };
  const allow = (isAllowed: boolean) => () => {
    state.isAllowed = isAllowed;
    return device.soon();
  };
  device.expoModule("ExpoScreenCapture", {
    preventScreenCapture: allow(false),
    allowScreenCapture: allow(true),
  });
  return state;
});
