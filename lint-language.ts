import { readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import type { RuleTester } from "oxlint/plugins-dev";

/**
 * Functions that put something into words take `t` last, and speak the active language without it.
 * The React Compiler keeps what a component has got from them until an argument changes. So a
 * component passes the `t` of its `useI18n()`, which is a new one for each language.
 */

type Rule = Parameters<RuleTester["run"]>[1];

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

export default { meta: { name: "language" }, rules: { "pass-t": passT } };
