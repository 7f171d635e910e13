/*
 * Finds the texts in the app's source by parsing it with Babel, without running it. A first pass
 * over the files collects the string literals, the first arguments of calls to `t` or `translate`,
 * and each file's program. Only then are the arguments traced back to literals, because following
 * an import needs the program of the other file, which may be read later.
 */
import { globSync, readFileSync } from "node:fs";
import path from "node:path";
import { type NodePath, parseSync, traverse, type types } from "@babel/core";

export interface TextInCode {
  text: string;
  /** File and line. */
  place: string;
}

type Path = NodePath<types.Node | null | undefined>;

/**
 * The folder above `i18n`. File names are kept relative to it, and these are the keys of
 * `programs`.
 */
const root = path.dirname(import.meta.dirname);
const sources = "{app,client,contract,features,i18n,platform,shared,ui}/**/*.{ts,tsx}";
/**
 * The tables and added texts are left out because their quoted keys are string literals too: each
 * entry would count as its own use.
 */
const notScreens = /\.(test|fixture)\.|^shared\/server\/|^i18n\/(tables\/|added-texts)/;

/** Reads the app's code: every string in it, and those that are seen to reach `t`. */
export function readTextsInCode() {
  const strings: TextInCode[] = [];
  const calls: Path[] = [];
  const programs = new Map<string, NodePath>();

  for (const file of globSync(sources, { cwd: root })) {
    if (notScreens.test(file)) continue;
    // `configFile: false` keeps a project configuration from changing the parse. JSX is enabled
    // just for names ending in "x", as it clashes with some TypeScript syntax, such as
    // angle-bracket casts.
    const ast = parseSync(readFileSync(path.join(root, file), "utf8"), {
      configFile: false,
      parserOpts: {
        sourceFilename: file,
        plugins: file.endsWith("x") ? ["typescript", "jsx"] : ["typescript"],
      },
    });
    traverse(ast!, {
      Program: (program) => void programs.set(file, program),
      StringLiteral: ({ node }) => void strings.push({ text: node.value, place: placeOf(node) }),
      CallExpression(call) {
        const { callee } = call.node;
        // For a call like `i18n.t("Save")` the property name decides, for a plain `t("Save")` the
        // callee itself.
        const name = callee.type === "MemberExpression" ? callee.property : callee;
        const isT = name.type === "Identifier" && ["t", "translate"].includes(name.name);
        if (isT) calls.push(...call.get("arguments").slice(0, 1));
      },
    });
  }

  /** The expressions that a value may come from, followed through conditions, constants and imports. */
  function origins(value: Path): Path[] {
    // Either branch may reach `t`, so both count: `t(isOn ? "A" : "B")` yields two texts.
    if (value.isConditionalExpression()) {
      return [value.get("consequent"), value.get("alternate")].flatMap(origins);
    }
    if (value.isLogicalExpression())
      return [value.get("left"), value.get("right")].flatMap(origins);
    if (value.isTSAsExpression()) return origins(value.get("expression"));
    if (value.isTSSatisfiesExpression()) return origins(value.get("expression"));
    if (value.isTSNonNullExpression()) return origins(value.get("expression"));
    if (value.isIdentifier()) return constant(value, value.node.name);
    if (!value.isMemberExpression()) return [value];
    // An index such as `LABELS[kind]` has no name known here, so all values of the object are
    // taken.
    const name = value.node.computed ? undefined : nameOf(value.node.property);
    return origins(value.get("object"))
      .flatMap((object) => members(object, name))
      .flatMap(origins);
  }

  function constant(from: Path, name: string): Path[] {
    // Parameters, destructured names and unresolved names give an empty list, so such texts are
    // left out rather than reported.
    const declaration = from.scope.getBinding(name)?.path;
    if (declaration?.isVariableDeclarator() && declaration.node.id.type === "Identifier") {
      return origins(declaration.get("init"));
    }
    if (!declaration?.isImportSpecifier() || declaration.parent.type !== "ImportDeclaration") {
      return [];
    }
    const source = declaration.parent.source.value;
    // "#client/api/x.ts" becomes "client/api/x.ts", and "./locales.ts" imported in "i18n/t.ts"
    // becomes "i18n/locales.ts", matching the keys of `programs`. Packages match none and end the
    // search.
    const file = source.startsWith("#")
      ? source.slice(1)
      : path.join(path.dirname(declaration.node.loc!.filename), source);
    const program = programs.get(file);
    // The tables are built from the same constants as the screens that use these.
    if (!program || file === "i18n/field-examples.ts") return [];
    // The search goes on under the exported name, since an import may rename it locally.
    return constant(program, nameOf(declaration.node.imported) ?? name);
  }

  // The layout of the settings hands these to `t` in a loop.
  const titles = constant(programs.get("ui/frame/settings-routes.ts")!, "settingsRoutes")
    .flatMap((routes) => members(routes, undefined))
    .flatMap((route) => members(route, "title"));

  const handedToT = [...calls.flatMap(origins), ...titles].flatMap((value): TextInCode[] => {
    if (value.isStringLiteral()) return [{ text: value.node.value, place: placeOf(value.node) }];
    if (!value.isTemplateLiteral()) return [];
    // `Delete ${name}?` becomes "Delete ${…}?", which shows the caller that a placeholder is
    // needed.
    const text = value.node.quasis.map((part) => part.value.cooked).join("${…}");
    return [{ text, place: placeOf(value.node) }];
  });
  return { strings, handedToT };
}

/** One property of an object, or without a name all that the object or array holds. */
function members(object: Path, name: string | undefined): Path[] {
  if (object.isArrayExpression()) return name === undefined ? object.get("elements") : [];
  if (!object.isObjectExpression()) return [];
  // Spreads and methods are dropped, as they hold no value to follow directly.
  return object
    .get("properties")
    .filter((property) => property.isObjectProperty())
    .filter(({ node }) => name === undefined || nameOf(node.key) === name)
    .map((property) => property.get("value"));
}

/**
 * A quoted key has no name here, so it is found only when all members are asked for.
 */
const nameOf = (node: types.Node) => (node.type === "Identifier" ? node.name : undefined);

const placeOf = ({ loc }: types.Node) => `${loc!.filename}:${loc!.start.line}`;
