import { secureStore } from "#platform/device/secure-store.ts";

/** Whether it is stored now. Callers that have to go on without it shouldn't need a try. */
export async function writeStoredValue(key: string, value: string): Promise<boolean> {
  try {
    await secureStore.write(key, value);
    return true;
  } catch {
    return false;
  }
}

/** A value that the device won't delete is overwritten with nothing. */
export async function clearStoredValue(key: string): Promise<boolean> {
  try {
    await secureStore.remove(key);
    return true;
  } catch {
    return writeStoredValue(key, "");
  }
}
