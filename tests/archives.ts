import { gzipSync } from "node:zlib";
import { zipSync } from "fflate";

export interface TarMember {
  name: string;
  data?: string | Uint8Array;
  type?: string;
  /** The header's field, for one that lies or is in another form. */
  size?: string | Uint8Array;
}

function tarBlocks({ name, data = "", type = "0", size }: TarMember): Buffer[] {
  const bytes = Buffer.from(data);
  const header = Buffer.alloc(512);
  header.write(name, 0, 100);
  header.set(Buffer.from(size ?? bytes.length.toString(8)), 124);
  header.write(`        ${type}`, 148);
  header.write(`${header.reduce((sum, byte) => sum + byte, 0).toString(8)}\0`, 148);
  return [header, bytes, Buffer.alloc(-bytes.length & 511)];
}

/** Not compressed. It writes whatever it is told, also what no real tool would. */
export function plainTar(members: readonly TarMember[]): Buffer {
  return Buffer.concat([...members.flatMap(tarBlocks), Buffer.alloc(512)]);
}

export function tarOf(members: readonly TarMember[]): Buffer {
  return gzipSync(plainTar(members), { level: 1 });
}

export function zipOf(members: readonly TarMember[]): Buffer {
  const files = members.map(({ name, data = "" }) => [name, Buffer.from(data)] as const);
  return Buffer.from(zipSync(Object.fromEntries(files), { level: 1 }));
}
