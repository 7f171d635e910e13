import { fake, lenient, nothing } from "../device.ts";

interface Held {
  held: unknown;
}

const read = ({ held }: Held) => held;

/** The display thread. Worklets are handed over and never run, so nothing moves. */
export const motion = fake((device) => {
  Object.assign(device.globals, {
    __workletsModuleProxy: lenient(
      {
        createSynchronizable: (value?: Partial<Held>) => ({ held: value?.held ?? value }),
        synchronizableGetBlocking: read,
        synchronizableGetDirty: read,
      },
      (name) => (name.startsWith("create") ? (held: unknown) => ({ held }) : nothing),
    ),
    __reanimatedModuleProxy: lenient({ getSettledUpdates: () => [] }),
  });
  device.nativeModule("ReanimatedModule", { installTurboModule: () => true });
  device.nativeModule("RNGestureHandlerModule", { installUIRuntimeBindings: () => true });

  // React Native's own animations end at once, except those that repeat for ever.
  const animated = {
    queueAndExecuteBatchedOperations: undefined,
    startAnimatingNode(
      _id: number,
      _node: number,
      { iterations }: { iterations?: number },
      onEnd: (result: object) => void,
    ) {
      if (iterations === -1) return;
      setTimeout(() => device.enter(() => onEnd({ finished: true })), 16);
    },
  };
  device.nativeModule("NativeAnimatedModule", animated);
  device.nativeModule("NativeAnimatedTurboModule", animated);
});
