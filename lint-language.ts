import { readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import type { RuleTester } from "oxlint/plugins-dev";

type Rule = Parameters<RuleTester["run"]>[1];
type Scope = ReturnType<Parameters<NonNullable<Rule["create"]>>[0]["sourceCode"]["getScope"]>;

/**
 * Functions that put something into words take `t` last, and speak the active language without it.
 * The React Compiler keeps what a component has got from them until an argument changes. So a
 * component passes the `t` of its `useI18n()`, which is a new one for each language.
 */

/** The functions of a file that do without `t`. */
function wordingFunctions(file: string) {
  const declarations = readFileSync(file, "utf8").split(/^(?=export |const |function )/m);
  return declarations
    .filter((declaration) => declaration.includes("t: Translate = translate"))
    .map((declaration) => /^export (?:const|function) (\w+)/.exec(declaration)?.[1]);
}

export const passT: Rule = {
  create(context) {
    const wording = new Set<string>();
    return {
      ImportDeclaration({ source, specifiers }) {
        const path = source.value;
        if (!/^[#.].*\.tsx?$/.test(path)) return;
        const file = path.startsWith("#")
          ? join(context.cwd, path.slice(1))
          : join(dirname(context.filename), path);
        const names = wordingFunctions(file);
        for (const { type, local } of specifiers) {
          if (type === "ImportSpecifier" && names.includes(local.name)) wording.add(local.name);
        }
      },
      CallExpression(node) {
        const { callee } = node;
        const last = node.arguments.at(-1);
        if (callee.type !== "Identifier" || !wording.has(callee.name)) return;
        if (last?.type === "Identifier" && last.name === "t") return;
        const message = `A component that calls ${callee.name} without t keeps its old language. Pass the t of useI18n() last.`;
        context.report({ node, message });
      },
    };
  },
};

/** What gives only the answer of the moment, and the hook that components and hooks take instead. */
const hooks = new Map([
  ["t", "useI18n()"],
  ["mobileTokens", "useMobileTokens()"],
  ["native", "useMobileTokens()"],
]);

export const takeHook: Rule = {
  create(context) {
    return {
      ImportSpecifier(node) {
        const { name } = node.local;
        const hook = hooks.get(name);
        if (hook === undefined) return;
        const message = `What is drawn with the imported ${name} stays as it is. Take it from ${hook}.`;
        const references = context.sourceCode.getDeclaredVariables(node)[0]?.references ?? [];
        for (const { identifier, from } of references) {
          const isDefault = identifier.parent.type === "AssignmentPattern";
          if (!isDefault && runsWhileDrawing(from)) context.report({ node: identifier, message });
        }
      },
    };
  },
};

const runAtOnce = ["map", "flatMap", "useMemo"];

/**
 * Whether a component or a hook runs this itself, also through a function of the same file. What it
 * only hands on, as for a press, runs later.
 */
function runsWhileDrawing(scope: Scope, seen = new Set<Scope>()): boolean {
  const { variableScope } = scope;
  const { block, upper } = variableScope;
  if (!upper || seen.has(variableScope)) return false;
  seen.add(variableScope);
  const { parent } = block;
  if (parent?.type === "CallExpression") {
    const { callee } = parent;
    const called = callee.type === "MemberExpression" ? callee.property : callee;
    const isAtOnce = called.type === "Identifier" && runAtOnce.includes(called.name);
    return isAtOnce && runsWhileDrawing(upper, seen);
  }
  const named = parent?.type === "VariableDeclarator" ? parent : block;
  const name = "id" in named && named.id && "name" in named.id ? named.id.name : "";
  if (/^(use)?[A-Z]/.test(name)) return true;
  const references = upper.set.get(name)?.references ?? [];
  return references.some(({ identifier, from }) => {
    const { parent: call } = identifier;
    const isCall = call.type === "CallExpression" && call.callee === identifier;
    return isCall && runsWhileDrawing(from, seen);
  });
}

export default { meta: { name: "language" }, rules: { "pass-t": passT, "take-hook": takeHook } };
