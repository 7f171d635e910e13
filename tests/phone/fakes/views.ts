import { fake, lenient } from "../device.ts";

type Props = Record<string, unknown>;

/** React's own record of a view. */
interface Handle {
  stateNode: { canonical?: { currentProps: Props } } | null;
}

/** A view of Android, as React's renderer for phones has built it. */
export class View {
  tag = 1;
  /** As "RCTText" or "RNSScreen". */
  name = "Root";
  /** What has reached Android. Styles lie among them. */
  props: Props = {};
  children: View[] = [];
  handle?: Handle;
  /** When it came. */
  since = Date.now();

  /** What React was given, handlers included. Expo's views have their properties only here. */
  get given(): Props {
    return this.handle?.stateNode?.canonical?.currentProps ?? {};
  }

  handles(event: string): boolean {
    return typeof this.given[event] === "function";
  }

  with(changes: Partial<View>): View {
    return Object.assign(new View(), this, changes);
  }
}

const rawTextOf = ({ name, props }: View) => (name === "RCTRawText" ? String(props["text"]) : "");

export const flat = (view: View): View[] => [view, ...view.children.flatMap(flat)];

/** The tree of views. Nothing lays it out: what scrolls fills the window, the rest is 60 high. */
export const views = fake((device) => {
  const { width, height } = device.setup.window;
  const frame = { x: 0, y: 0, width, height };
  const insets = { top: 24, right: 0, bottom: 24, left: 0 };
  const laidOut = new Set<number>();
  /** What the app has told views to do, such as "focus" or a web view's "injectJavaScript". */
  const commands: { view: View; name: string; args: unknown[] }[] = [];
  let root = new View();
  let dispatch: (handle: unknown, name: string, event: unknown) => void;

  const byTag = (tag: number) => flat(root).find((view) => view.tag === tag);
  const heightOf = ({ name }: View) => (/Scroll|Screen|SafeArea/.test(name) ? height : 60);
  const measure = (view: View, done: (...box: number[]) => void) =>
    done(0, 0, width, heightOf(view), 0, 0);

  /** Sends an event as Android does: "topMessage" reaches `onMessage`. */
  function fire(view: View, name: string, event: object = {}) {
    const nativeEvent = device.own({ target: view.tag, ...event });
    const handler = view.given[name.replace(/^top/, "on")];
    // Which events one of Expo's views has is a list that only Android knows.
    const isExpos = view.name.startsWith("ViewManagerAdapter") && !name.startsWith("topTouch");
    if (!isExpos) device.enter(() => dispatch(view.handle, name, nativeEvent));
    else if (typeof handler === "function") device.enter(() => handler({ nativeEvent }));
  }

  function layOut() {
    for (const view of flat(root).filter(({ tag }) => !laidOut.has(tag))) {
      laidOut.add(view.tag);
      const layout = { ...frame, height: heightOf(view) };
      if (view.handles("onLayout")) fire(view, "topLayout", { layout });
      // Nothing is rendered before this event.
      if (view.name === "RNCSafeAreaProvider") fire(view, "topInsetsChange", { frame, insets });
    }
  }

  function appendChild(parent: View, child: View) {
    if (child.name === "RCTRawText" && !/Text(Input)?$/.test(parent.name)) {
      device.problems.push(`Text outside <Text>: "${String(child.props["text"])}"`);
    }
    parent.children.push(child);
  }

  const withProps = (view: View, props: Props) => view.with({ props: { ...view.props, ...props } });
  Object.assign(device.globals, {
    __nativeComponentRegistry__hasComponent: () => true,
    nativeFabricUIManager: lenient({
      createNode: (tag: number, name: string, _root: number, props: Props | null, handle: Handle) =>
        new View().with({ tag, name, props: props ?? {}, handle }),
      cloneNodeWithNewProps: withProps,
      cloneNodeWithNewChildren: (view: View) => view.with({ children: [] }),
      cloneNodeWithNewChildrenAndProps: (view: View, props: Props) =>
        withProps(view, props).with({ children: [] }),
      appendChild,
      createChildSet: () => [],
      appendChildToSet: (set: View[], child: View) => set.push(child),
      completeRoot(_tag: number, children: View[]) {
        root = root.with({ children });
        void device.soon().then(layOut);
      },
      registerEventHandler: (handler: typeof dispatch) => (dispatch = handler),
      dispatchCommand: (view: View, name: string, args: unknown[]) =>
        commands.push({ view, name, args }),
      /** "focus" leads a screen reader there. */
      sendAccessibilityEvent: (view: View, name: string) =>
        commands.push({ view, name, args: ["screen reader"] }),
      findShadowNodeByTag_DEPRECATED: byTag,
      measure,
      measureInWindow: measure,
      unstable_DefaultEventPriority: 0,
      unstable_DiscreteEventPriority: 1,
      unstable_ContinuousEventPriority: 2,
      unstable_IdleEventPriority: 3,
      unstable_getCurrentEventPriority: () => 0,
    }),
  });
  device.nativeModule("NativeDOMCxx", {
    linkRootNode: (_tag: number, handle: Handle) => (root = root.with({ handle })),
    getParentNode: ({ tag }: View) =>
      flat(root).find(({ children }) => children.some((child) => child.tag === tag))?.handle,
    getChildNodes: ({ tag }: View) => byTag(tag)?.children.map(({ handle }) => handle) ?? [],
    isConnected: ({ tag }: View) => byTag(tag) !== undefined,
    getTagName: ({ name }: View) => `RN:${name.replace(/^RCT/, "")}`,
    getTextContent: (view: View) => flat(view).map(rawTextOf).join(""),
    getScrollPosition: () => [0, 0],
    getBoundingClientRect: (view: View) => [0, 0, width, heightOf(view)],
    measure,
    measureInWindow: measure,
  });
  const metrics = { width, height, scale: 1, fontScale: device.setup.fontScale, densityDpi: 160 };
  const Dimensions = { window: metrics, screen: metrics };
  device.nativeModule("DeviceInfo", {}, { Dimensions, isEdgeToEdge: true });
  device.nativeModule("StatusBarManager", {}, { HEIGHT: insets.top });
  device.nativeModule("RNCSafeAreaContext", {}, { initialWindowMetrics: { frame, insets } });
  device.nativeModule("KeyboardController", {}, { keyboardBorderRadius: 0 });

  return { root: () => root, fire, commands };
});
