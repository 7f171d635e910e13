export type PageStorage = Pick<Storage, "getItem" | "setItem" | "removeItem">;

/**
 * For the browser's forms. Where the person blocks site data, merely to name a storage fails, and a
 * full one takes nothing more: what is refused lasts as long as the page.
 */
export function openPageStorage(name: "localStorage" | "sessionStorage"): PageStorage {
  const storage = findStorage(name) ?? createMemory();
  const refused = createMemory();

  function removeItem(key: string) {
    refused.removeItem(key);
    storage.removeItem(key);
  }

  return {
    getItem: (key) => refused.getItem(key) ?? storage.getItem(key),
    setItem(key, value) {
      removeItem(key); // or the next page would find what this value took the place of
      try {
        storage.setItem(key, value);
      } catch {
        refused.setItem(key, value);
      }
    },
    removeItem,
  };
}

function findStorage(name: "localStorage" | "sessionStorage"): PageStorage | undefined {
  try {
    return globalThis[name];
  } catch {
    return undefined;
  }
}

function createMemory(): PageStorage {
  const values = new Map<string, string>();
  return {
    getItem: (key) => values.get(key) ?? null,
    setItem: (key, value) => void values.set(key, value),
    removeItem: (key) => void values.delete(key),
  };
}

export const pageStorage: PageStorage = openPageStorage("localStorage");
