/**
 * For the browser's forms: local storage. Where the person blocks site data, merely to name it fails;
 * what is kept then lasts as long as the page.
 */
export const pageStorage: Pick<Storage, "getItem" | "setItem" | "removeItem"> =
  openLocalStorage() ?? createMemory();

function openLocalStorage() {
  try {
    return globalThis.localStorage;
  } catch {
    return undefined;
  }
}

function createMemory() {
  const values = new Map<string, string>();
  return {
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, value: string) => void values.set(key, value),
    removeItem: (key: string) => void values.delete(key),
  };
}
