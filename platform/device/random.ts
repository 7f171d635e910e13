import * as Crypto from "expo-crypto";

/** Both throw when the device has no source of randomness. */
export interface Random {
  uuid(): string;
  bytes(count: number): Uint8Array;
}

export const random: Random = {
  uuid: () => Crypto.randomUUID(),
  bytes: (count) => Crypto.getRandomBytes(count),
};
