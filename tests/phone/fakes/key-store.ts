/*
 * Backs the secure store with the plain `secrets` object of the device's storage, which a test
 * gets as well.
 */
import { fake } from "../device.ts";

export const keyStore = fake((device) => {
  const { secrets } = device.setup.storage;
  const read = (key: string) => secrets[key] ?? null;
  const write = (value: string, key: string) => void (secrets[key] = value);
  device.expoModule("ExpoSecureStore", {
    getValueWithKeySync: read,
    getValueWithKeyAsync: (key: string) => device.soon(read(key)),
    setValueWithKeySync: write,
    // The value is stored at the call itself; just the answer comes later.
    setValueWithKeyAsync: (value: string, key: string) => device.soon(write(value, key)),
    deleteValueWithKeyAsync: (key: string) => device.soon(delete secrets[key]),
  });
  return secrets;
});
