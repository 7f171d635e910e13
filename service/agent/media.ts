import { crc32, deflateSync } from "node:zlib";

function pngChunk(type: string, data: Buffer) {
  const chunk = Buffer.alloc(data.length + 12);
  chunk.writeUInt32BE(data.length);
  chunk.write(type, 4);
  data.copy(chunk, 8);
  chunk.writeUInt32BE(crc32(chunk.subarray(4, -4)), data.length + 8);
  return chunk;
}

/** A sun over the sea, as a PNG. */
export function sunset(): Buffer {
  const [width, height, horizon] = [320, 200, 130];
  function colorAt(x: number, y: number) {
    if (y >= horizon) return [30, 220 - y, 270 - y];
    return Math.hypot(x - width / 2, y - horizon) < 45 ? [255, 236, 170] : [125 + y, 60 + y, 130];
  }
  // Each row begins with the number of its filter: none.
  const rows = Array.from({ length: height }, (_row, y) =>
    Buffer.from([0, ...Array.from({ length: width }, (_, x) => colorAt(x, y)).flat()]),
  );
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width);
  header.writeUInt32BE(height, 4);
  header.set([8, 2], 8); // 8 bits each for red, green and blue
  return Buffer.concat([
    Buffer.from("\x89PNG\r\n\x1a\n", "latin1"),
    pngChunk("IHDR", header),
    pngChunk("IDAT", deflateSync(Buffer.concat(rows))),
    pngChunk("IEND", Buffer.alloc(0)),
  ]);
}

/** A tone that fades over two seconds, as a WAV. */
export function chime(): Buffer {
  const rate = 8000;
  const samples = Uint8Array.from({ length: 2 * rate }, (_, index) => {
    const time = index / rate;
    return 128 + Math.round(60 * Math.exp(-2 * time) * Math.sin(2 * Math.PI * 660 * time));
  });
  return wav(samples);
}

/** Takes 8,000 samples a second, a byte each. */
export function wav(samples: Uint8Array): Buffer {
  const rate = 8000;
  const header = Buffer.alloc(44);
  header.write("RIFF");
  header.writeUInt32LE(36 + samples.length, 4);
  header.write("WAVEfmt ", 8);
  header.writeUInt32LE(16, 16); // the length of the format
  header.set([1, 0, 1, 0], 20); // plain samples, one channel
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(rate, 28); // bytes a second
  header.set([1, 0, 8, 0], 32); // a sample is one byte, 8 bits
  header.write("data", 36);
  header.writeUInt32LE(samples.length, 40);
  return Buffer.concat([header, samples]);
}
