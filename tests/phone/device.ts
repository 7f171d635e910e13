import { createEngine } from "./engine.ts";

/** What stays on the phone when the app is killed. */
export interface Storage {
  secrets: Record<string, string>;
  /** By path, as "/cache/a.txt". */
  files: Map<string, Buffer | "folder">;
  /** Android's shared preferences, and whatever else a fake has to remember. */
  preferences: Record<string, unknown>;
}

export interface Setup {
  window: { width: number; height: number };
  /** The system's text size; 1 is the usual one. */
  fontScale: number;
  language: string;
  /** The address that the app is started with. */
  link: string | null;
  /** The notification that it is started with. Android repeats it after each `kill`. */
  tapped: { date: number; request: { identifier: string; content: object } } | null;
  hasScreenReader: boolean;
  isOffline: boolean;
  /** Answers requests to hosts other than this machine, which otherwise fail. */
  internet?: (url: string, init: RequestInit) => Promise<Response>;
  /** The variables of the build's environment that app.config.ts reads. */
  environment: Record<string, string>;
  storage: Storage;
}

export type Device = ReturnType<typeof createDevice>;
type Listener = (...args: unknown[]) => void;

export const nothing = () => {};

/** An object of which only `known` matters: every other function comes from `rest`. */
export const lenient = (known: object, rest: (name: string) => unknown = () => nothing): object =>
  new Proxy(known, {
    get(_, name) {
      if (name in known) return Reflect.get(known, name);
      return typeof name === "string" && /^(?!then$)[a-z]/.test(name) ? rest(name) : undefined;
    },
  });

const lookUp = (find: (name: string) => unknown) =>
  new Proxy({}, { get: (_, name) => (typeof name === "string" ? find(name) : undefined) });

const installers: ((device: Device) => void)[] = [];

/**
 * One ability of the phone's native side. `install` runs before each start of the app, and a road
 * reaches what it returns as `clipboard.of(phone)`.
 */
export function fake<Controls>(install: (device: Device) => Controls) {
  const installed = new WeakMap<Device, { controls: Controls }>();
  installers.push((device) => installed.set(device, { controls: install(device) }));
  return { of: ({ device }: { device: Device }) => installed.get(device)!.controls };
}

export function installFakes(device: Device) {
  for (const install of installers) install(device);
}

/** React Native's modules that are asked for and that Android doesn't have. */
const absent = /^UIManager$|Unimodule|^Velmorix|^Expo|^EX|RedBox|Observer/;

/** The engine, and the means by which fakes give it a native side. */
export function createDevice(setup: Setup) {
  const { globals, own, runBundle } = createEngine();
  const power = new AbortController();
  const problems: string[] = [];
  const callables = new Map<string, () => { emit: Listener }>();
  const nativeModules = new Map<string, object>();
  const expoModules = new Map<string, EventEmitter>();

  /** Calls into the app, unless it has been killed. What it throws is a crash. */
  function enter(call: () => void) {
    if (power.signal.aborted) return;
    try {
      call();
    } catch (error) {
      problems.push(`Crash: ${String(Object(error).stack ?? error)}`);
    }
  }

  /** Resolves in a later turn, as the answer of another thread does, and never after a kill. */
  const soon = <Value = undefined>(value?: Value) =>
    new Promise<Value | undefined>((resolve) => setTimeout(() => enter(() => resolve(value))));

  class EventEmitter {
    listenersByEvent = new Map<string, Listener[]>();
    addListener(name: string, listener: Listener) {
      this.listenersByEvent.set(name, [...(this.listenersByEvent.get(name) ?? []), listener]);
      return { remove: () => this.removeListener(name, listener) };
    }
    removeListener(name: string, listener: Listener) {
      const others = this.listenersByEvent.get(name)?.filter((each) => each !== listener);
      this.listenersByEvent.set(name, others ?? []);
    }
    removeAllListeners(name: string) {
      this.listenersByEvent.delete(name);
    }
    listenerCount(name: string) {
      return this.listenersByEvent.get(name)?.length ?? 0;
    }
    emit(name: string, ...args: unknown[]) {
      for (const listener of this.listenersByEvent.get(name) ?? []) {
        enter(() => listener(...args.map(own)));
      }
    }
  }
  class SharedObject extends EventEmitter {
    release() {}
  }

  /** Runs a fake's function for the app, which gets its own kind of result or error. */
  function across(call: () => unknown) {
    try {
      return own(call());
    } catch (error) {
      throw own(error);
    }
  }

  /** Capitalised members are classes and constants, which cross as they are. */
  function addMembers(module: object, members: object) {
    for (const [name, member] of Object.entries(members)) {
      const isCalled = typeof member === "function" && /^[a-z]/.test(name);
      const crossing = isCalled ? (...args: unknown[]) => across(() => member(...args)) : member;
      Reflect.set(module, name, crossing);
    }
  }

  /** One of React Native's modules or of a library beside Expo. Unnamed ones do nothing. */
  function nativeModule(name: string, members: object = {}, constants?: object) {
    const module = nativeModules.get(name) ?? { getConstants: () => ({}) };
    nativeModules.set(name, module);
    addMembers(module, { ...members, ...constants });
    if (constants) addMembers(module, { getConstants: () => constants });
    return module;
  }

  /** One of Expo's modules, which exists only once it is named. A second call adds to the first. */
  function expoModule(name: string, members: object = {}) {
    const module = expoModules.get(name) ?? new EventEmitter();
    expoModules.set(name, module);
    addMembers(module, members);
    return module;
  }

  function lookUpExpoModule(name: string) {
    const module = expoModules.get(name);
    return (
      module &&
      lenient(module, (call) => (call.endsWith("Async") ? () => own(soon(null)) : nothing))
    );
  }

  Object.assign(globals, {
    RN$Bridgeless: true,
    RN$registerCallableModule: callables.set.bind(callables),
    nativeModuleProxy: lookUp((name) => (absent.test(name) ? null : lenient(nativeModule(name)))),
    expo: {
      EventEmitter,
      NativeModule: EventEmitter,
      SharedObject,
      SharedRef: SharedObject,
      uuidv4: () => crypto.randomUUID(),
      installOnUIRuntime: nothing,
      getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
      modules: lookUp(lookUpExpoModule),
    },
  });

  return {
    setup,
    globals,
    /** Warnings, errors and crashes so far. Any of them fails the test. */
    problems,
    /** Aborted when the app is killed. */
    killed: power.signal,
    SharedObject,
    own,
    across,
    enter,
    soon,
    nativeModule,
    expoModule,
    /** An event of one of React Native's modules. Expo's modules have an `emit` of their own. */
    emit: (name: string, event?: unknown) =>
      enter(() => callables.get("RCTDeviceEventEmitter")?.().emit(name, own(event))),
    start: () =>
      enter(() => {
        runBundle();
        const parameters = own({ rootTag: 1, initialProps: {}, fabric: true });
        globals["RN$AppRegistry"].runApplication("main", parameters);
      }),
    kill: () => power.abort(),
  };
}
