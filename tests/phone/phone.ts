import { readdirSync } from "node:fs";
import { setTimeout as sleep } from "node:timers/promises";
import { expect, onTestFinished } from "vitest";
import { createDevice, installFakes, type Setup } from "./device.ts";
import { alerts } from "./fakes/alerts.ts";
import { links } from "./fakes/links.ts";
import { time } from "./fakes/time.ts";
import { flat, type View, views } from "./fakes/views.ts";
import {
  clickOf,
  isCompose,
  isField,
  isNamed,
  isWindow,
  matches,
  type Name,
  namesOf,
  paths,
  pressedBy,
  visible,
} from "./screen.ts";

const fakes = `${import.meta.dirname}/fakes`;
for (const file of readdirSync(fakes)) await import(`${fakes}/${file}`);

const PATIENCE_MS = 45_000;
const LONG_PRESS_MS = 700;
const DOUBLE_TAP_MS = 200;
/** Nobody presses the next thing sooner, but by mistake. */
const LOOKING_MS = 500;

export type Phone = ReturnType<typeof switchOn>;

export const newStorage = (secrets = {}) => ({ secrets, files: new Map(), preferences: {} });

/** Starts the app. When the test ends it is killed, and any warning or error fails the test. */
export function switchOn(options: Partial<Setup> = {}) {
  const setup: Setup = {
    window: { width: 390, height: 844 },
    fontScale: 1,
    language: "en-US",
    link: null,
    tapped: null,
    hasScreenReader: false,
    isOffline: false,
    environment: {},
    storage: newStorage(),
    ...options,
  };
  const device = createDevice(setup);
  installFakes(device);
  const { root, fire } = views.of({ device });
  const alert = alerts.of({ device }).shown;
  let edits = 0;

  // The app holds a crash back while it reports it, but stores it at once.
  const problems = () =>
    [...new Set(device.problems)]
      .map((text) => text.slice(0, 1500))
      .concat(setup.storage.secrets["velmorix.startup-error"] || []);
  onTestFinished(() => {
    device.kill();
    expect(problems(), "warnings and errors of the app").toEqual([]);
  });
  device.start();

  const shown = () => flat(visible(root()));
  const names = () => [...shown().flatMap(namesOf), ...(alert()?.texts ?? [])];
  const shows = (name: Name) => names().some((each) => matches(each, name));

  /** Waits until `find` answers with something other than undefined, null or false. */
  async function until<Found>(what: string, find: () => Found | undefined | null | false) {
    for (const end = Date.now() + PATIENCE_MS; Date.now() < end; await sleep(25)) {
      const found = find();
      if (found !== undefined && found !== null && found !== false) return found;
      if (problems().length > 0) break;
    }
    const screen = [...new Set(names())].join(" | ").slice(-2000);
    throw new Error(
      `Waited in vain for ${what}\nOn the screen: ${screen}\n${problems().join("\n")}`,
    );
  }

  const clock = time.of({ device });
  let pressedAt = 0;
  const hasLooked = (since = 0) => Date.now() - Math.max(pressedAt, since) > LOOKING_MS;

  /** Only the time tells a double tap from two presses, since all touches land at one place. */
  async function touch(view: View, holdMs: number) {
    const send = (name: string, isDown: boolean) => {
      const place = { pageX: 5, pageY: 5, locationX: 5, locationY: 5 };
      const point = { identifier: 0, target: view.tag, timestamp: clock.now(), ...place };
      fire(view, name, { ...point, touches: isDown ? [point] : [], changedTouches: [point] });
    };
    send("topTouchStart", true);
    if (holdMs > 0) await sleep(holdMs); // else nothing can take the view away before the finger lifts
    send("topTouchEnd", false);
  }

  interface Press {
    act: () => Promise<void> | void;
    /** When one of the system's own buttons came. */
    since?: number;
  }

  /** How to press the last thing of this name that takes a press. An alert covers all else. */
  function pressOf(name: Name, holdMs = 0): Press | undefined {
    const shownAlert = alert();
    if (shownAlert) {
      const button = shownAlert.buttons.find((each) => matches(each.name, name));
      return button && { act: button.press, since: shownAlert.since };
    }
    const path = paths(visible(root())).findLast(
      (each) => isNamed(each[0], name) && pressedBy(each) !== undefined,
    );
    const taker = path && pressedBy(path);
    if (!taker) return undefined;
    const click = clickOf(taker);
    if (click) return { act: () => fire(taker, ...click), since: taker.since };
    return { act: () => touch(path[0], holdMs) };
  }

  const seenPress = (name: Name, holdMs?: number) =>
    until(`something to press named ${name}`, () => {
      const found = pressOf(name, holdMs);
      return found && hasLooked(found.since) && found;
    });

  async function press(name: Name, holdMs?: number) {
    const { act } = await seenPress(name, holdMs);
    await act();
    pressedAt = Date.now();
    await sleep(20);
  }

  async function doublePress(name: Name, there?: Name) {
    const first = await seenPress(name);
    const at = clock.now();
    clock.stopAt(at);
    await first.act();
    const second =
      there === undefined ? first : await until(`${there} in its place`, () => pressOf(there));
    clock.stopAt(at + DOUBLE_TAP_MS);
    await second.act();
    clock.goOn();
    pressedAt = Date.now();
    await sleep(20);
  }

  const field = (name: Name) =>
    until(`a field named ${name}`, () =>
      shown().findLast((view) => isField(view) && isNamed(view, name)),
    );

  return {
    device,
    until,
    fire,
    /** Every text, label and placeholder on the screen. */
    names,
    sees: (name: Name) => until(`${name}`, () => shows(name)),
    seesNo: (name: Name) => until(`${name} to go`, () => !shows(name)),
    /** The last view on the screen that has this name or passes this check. */
    find: (wanted: Name | ((view: View) => boolean)) =>
      until(`a view: ${wanted.toString()}`, () =>
        shown().findLast((view) =>
          typeof wanted === "function" ? wanted(view) : isNamed(view, wanted),
        ),
      ),
    /** Buttons, rows, links, switches, and the entries of headers, menus, sheets and alerts. */
    press: (name: Name) => press(name),
    /** The second tap hits what stands `there` by then, or else the same view again. */
    doublePress,
    longPress: (name: Name) => press(name, LONG_PRESS_MS),
    /** Replaces what the field holds. */
    async type(name: Name, text: string) {
      const view = await field(name);
      if (isCompose(view, "TextFieldView")) fire(view, "topValueChange", { text });
      else fire(view, "topChange", { text, eventCount: ++edits });
      await sleep(20);
    },
    /** The keyboard's action key. */
    async submit(name: Name) {
      const view = await field(name);
      fire(view, "topSubmitEditing", { text: view.props["text"] });
      await sleep(20);
    },
    /** Follows a link to a route, such as "/account". */
    async open(route: string) {
      links.of({ device }).receive(`tovela://${route.replace(/^\//, "")}`);
      await sleep(20);
    },
    /** Android's back button, which the topmost window gets. */
    async back() {
      const modal = shown().findLast(isWindow);
      await until("a look at the screen", () => hasLooked(alert()?.since ?? modal?.since));
      if (alert()) alert()?.back();
      else if (!modal) device.emit("hardwareBackPress");
      else fire(modal, modal.handles("onRequestClose") ? "topRequestClose" : "topDismissRequest");
      pressedAt = Date.now();
      await sleep(20);
    },
    /** A phone that is turned or unfolded has another window, and may draw it with finer pixels. */
    async resize(width: number, height: number, scale = 1) {
      const window = { width: width * scale, height: height * scale, scale };
      const metrics = { ...window, fontScale: setup.fontScale, densityDpi: 160 * scale };
      device.emit("didUpdateDimensions", {
        windowPhysicalPixels: metrics,
        screenPhysicalPixels: metrics,
      });
      await sleep(20);
    },
    /** Kills the app as the system does. Returns what `switchOn` needs to start it again. */
    kill(): Setup {
      device.kill();
      const { secrets, files, preferences } = setup.storage;
      const storage = {
        secrets: { ...secrets },
        files: new Map(files),
        preferences: { ...preferences },
      };
      return { ...setup, link: null, storage };
    },
  };
}
