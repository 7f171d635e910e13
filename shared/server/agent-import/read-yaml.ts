import { isScalar, parseDocument, visit, type YAMLMap } from "yaml";

type YamlOptions = Parameters<typeof parseDocument>[1];

function hasRepeatedKey({ items }: YAMLMap): boolean {
  return new Set(items.map(({ key }) => (isScalar(key) ? key.value : key))).size < items.length;
}

/** Nothing for a text that isn't one valid document. */
export function readYaml(text: string, options?: YamlOptions, maxAliasCount = 100): unknown {
  try {
    const document = parseDocument(text, {
      ...options,
      logLevel: "error", // warnings would print the upload, and "silent" accepts several documents
      prettyErrors: false,
      uniqueKeys: false, // the library's own search for repeated keys takes quadratic time
    });
    let isValid = document.errors.length === 0;
    visit(document, { Map: (_, map) => void (isValid &&= !hasRepeatedKey(map)) });
    return isValid ? document.toJS({ maxAliasCount }) : undefined;
  } catch {
    return undefined;
  }
}
