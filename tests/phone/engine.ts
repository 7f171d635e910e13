import { readdirSync, readFileSync } from "node:fs";
import { types } from "node:util";
import { createContext, runInContext, Script } from "node:vm";

/** What Node has and the phone's engine, Hermes 260318099, has not. Check it after an upgrade. */
const lacking = `Array.prototype.toSorted Array.fromAsync RegExp.escape Uint8Array.fromBase64
  Intl.Segmenter Intl.ListFormat Intl.RelativeTimeFormat Intl.PluralRules Intl.DisplayNames
  Intl.Locale Intl.DurationFormat WebAssembly console`.split(/\s+/);

/** Symbol.dispose can't be deleted and a flag can't be unlearnt, so both are hidden instead. */
const disguise = `{
  const RealSymbol = Symbol;
  globalThis.Symbol = (description) => RealSymbol(description);
  for (const name of Object.getOwnPropertyNames(RealSymbol)) {
    if (!/dispose|^(name|length)$/i.test(name)) Symbol[name] = RealSymbol[name];
  }
  const checked = (args) => {
    if (String(args[1]).includes("v")) throw new SyntaxError("Invalid RegExp: Invalid flags");
    return args;
  };
  globalThis.RegExp = new Proxy(RegExp, {
    apply: (real, _, args) => real(...checked(args)),
    construct: (real, args, target) => Reflect.construct(real, checked(args), target),
  });
  globalThis.HermesInternal = { hasPromise: () => true };
}`;

const folder = "dist/android-js/_expo/static/js/android";
const filename = `${folder}/${readdirSync(folder)[0]}`;
const bundle = new Script(readFileSync(filename, "utf8"), { filename });

/** V8 with nothing of Node in it, and without what the phone's engine lacks. */
export function createEngine() {
  const globals = createContext({ TextEncoder, TextDecoder, atob, btoa });
  runInContext(lacking.map((name) => `delete globalThis.${name};`).join("") + disguise, globals);
  const inside: typeof globalThis = runInContext(
    "({ Array, Error, Object, Promise, Uint8Array })",
    globals,
  );

  /** A copy made of the engine's own built-ins: the test's would fail the app's `instanceof`. */
  function own(value: unknown): unknown {
    if (value instanceof Uint8Array) return inside.Uint8Array.from(value);
    if (value instanceof ArrayBuffer) return inside.Uint8Array.from(new Uint8Array(value)).buffer;
    if (value instanceof Error) return Object.assign(new inside.Error(value.message), value);
    if (value instanceof Promise) {
      return new inside.Promise((resolve, reject) => {
        value.then(
          (result) => resolve(own(result)),
          (error: unknown) => reject(own(error)),
        );
      });
    }
    if (typeof value !== "object" || value === null || types.isProxy(value)) return value;
    if (Object.getPrototypeOf(value) === Array.prototype) {
      return inside.Array.from(Object.values(value), own);
    }
    if (Object.getPrototypeOf(value) !== Object.prototype) return value;
    const entries = Object.entries(value).map(([name, member]) => [name, own(member)]);
    return inside.Object.fromEntries(entries);
  }

  return { globals, own, runBundle: () => void bundle.runInContext(globals) };
}
