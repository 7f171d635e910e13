import { fake, lenient, nothing } from "../device.ts";

interface Held {
  held: unknown;
}

const read = ({ held }: Held) => held;

/** A worklet as it is handed over: its source, and what it uses from around it. */
interface Worklet {
  __initData: { held: { code: { held: string } } };
  __closure?: { held: Record<string, Held | undefined> };
}

/** The display thread. Worklets are handed over and never run, so nothing moves. */
export const motion = fake((device) => {
  const worklets = new Map<unknown, Worklet>();
  Object.assign(device.globals, {
    __workletsModuleProxy: lenient(
      {
        createSynchronizable: (value?: Partial<Held>) => ({ held: value?.held ?? value }),
        createSerializableWorklet(worklet: Worklet) {
          const handle = { held: worklet };
          worklets.set(handle, worklet);
          return handle;
        },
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

  /** The names of all functions that a worklet can reach, each marked when it is no worklet. */
  function reached({ __closure, __initData }: Worklet): string[] {
    const name = /function (\w+)/.exec(__initData.held.code.held)?.[1] ?? "";
    const further = Object.values(__closure?.held ?? {}).flatMap((used) => {
      const worklet = worklets.get(used);
      if (worklet) return reached(worklet);
      return typeof used?.held === "function" ? [`no worklet: ${used.held.name}`] : [];
    });
    return [name, ...further];
  }

  return {
    /** From the worklets whose name matches. The build names each after its function and its file. */
    functionsReachedFrom: (name: RegExp) =>
      [...worklets.values()].map(reached).flatMap((names) => (name.test(names[0]!) ? names : [])),
  };
});
