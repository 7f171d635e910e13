import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";

export type SecretBox = ReturnType<typeof openSecretBox>;

const cipherName = "aes-256-gcm";
const nonceLength = 12;
const tagLength = 16;

/**
 * Encrypts secrets for the store. The key lies in a file of its own, so that a copy of the database
 * gives nothing away. Without a file it lasts as long as the process.
 */
export function openSecretBox(keyFile?: string) {
  const key = keyFile ? keyIn(keyFile) : randomBytes(32);
  return {
    /** `place` says whose secret it is: the result can't be opened under another one. */
    seal(secret: string, place: string): string {
      const nonce = randomBytes(nonceLength);
      const cipher = createCipheriv(cipherName, key, nonce).setAAD(Buffer.from(place));
      const body = Buffer.concat([cipher.update(secret), cipher.final()]);
      return Buffer.concat([nonce, body, cipher.getAuthTag()]).toString("base64");
    },
    open(sealed: string, place: string): string {
      const bytes = Buffer.from(sealed, "base64");
      const decipher = createDecipheriv(cipherName, key, bytes.subarray(0, nonceLength), {
        authTagLength: tagLength,
      });
      decipher.setAAD(Buffer.from(place)).setAuthTag(bytes.subarray(-tagLength));
      const body = bytes.subarray(nonceLength, -tagLength);
      return Buffer.concat([decipher.update(body), decipher.final()]).toString();
    },
  };
}

function keyIn(file: string) {
  if (!existsSync(file)) writeFileSync(file, randomBytes(32), { mode: 0o600, flag: "wx" });
  return readFileSync(file);
}
