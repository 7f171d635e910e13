import { type ComponentRef, useEffect, useEffectEvent, useRef } from "react";
import type { View } from "react-native";
import type { UseWheelZoom } from "./use-wheel-zoom.ts";

export type * from "./use-wheel-zoom.ts";

const LINE_HEIGHT = 32;

export const useWheelZoom: UseWheelZoom = (zoomBy) => {
  const view = useRef<ComponentRef<typeof View>>(null);
  const onWheel = useEffectEvent((event: WheelEvent) => {
    event.preventDefault();
    const pixels = event.deltaY * (event.deltaMode === event.DOM_DELTA_PIXEL ? 1 : LINE_HEIGHT);
    // A pinch on a trackpad arrives as small steps of the wheel, with the control key.
    zoomBy(Math.exp(-pixels / (event.ctrlKey ? 100 : 400)));
  });
  useEffect(() => {
    const element: unknown = view.current;
    if (!(element instanceof HTMLElement)) return undefined;
    const listener = (event: WheelEvent) => onWheel(event);
    // React's own listener is passive, and couldn't keep the browser from zooming the page.
    element.addEventListener("wheel", listener, { passive: false });
    return () => element.removeEventListener("wheel", listener);
  }, []);
  return view;
};
