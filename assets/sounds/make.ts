// Makes the sounds of calls: npx node assets/sounds/make.ts
import { writeFileSync } from "node:fs";

/** Enough for these low tones, and it keeps the files small. */
const RATE = 8000;

/** Overtones, each as [multiple of the pitch, loudness, decay a second]. */
const timbres = {
  warm: [
    [1, 1, 5],
    [2, 0.22, 8],
    [3, 0.05, 12],
  ],
  wood: [
    [1, 1, 16],
    [3.9, 0.14, 45],
  ],
  hollow: [
    [0.5, 0.35, 10],
    [1, 0.8, 9],
    [1.5, 0.12, 16],
  ],
} satisfies Record<string, [number, number, number][]>;

/** A pentatonic scale: whichever pattern follows another, they sound well together. */
const scale = [392, 440, 523.25, 587.33, 659.25];

type Note = [start: number, degree: number];

function write(
  name: string,
  timbre: keyof typeof timbres,
  seconds: number,
  volume: number,
  notes: Note[],
) {
  function noteAt(time: number, [start, degree]: Note) {
    const age = time - start;
    if (age < 0) return 0;
    const phase = 2 * Math.PI * scale[degree]! * age;
    const attack = Math.min(1, age / 0.012); // a tone that begins at once clicks
    return timbres[timbre].reduce(
      (sum, [multiple, loudness, decay]) =>
        sum + attack * loudness * Math.exp(-decay * age) * Math.sin(multiple * phase),
      0,
    );
  }
  const samples = Int16Array.from({ length: seconds * RATE }, (_, index) => {
    const time = index / RATE;
    const fade = Math.min(1, (seconds - time) / 0.1);
    return 32_767 * volume * fade * notes.reduce((sum, note) => sum + noteAt(time, note), 0);
  });
  writeFileSync(`${import.meta.dirname}/${name}.wav`, wav(Buffer.from(samples.buffer)));
}

function wav(samples: Buffer) {
  const header = Buffer.alloc(44);
  header.write("RIFF");
  header.writeUInt32LE(36 + samples.length, 4);
  header.write("WAVEfmt ", 8);
  header.writeUInt32LE(16, 16); // the length of the format
  header.set([1, 0, 1, 0], 20); // plain samples, one channel
  header.writeUInt32LE(RATE, 24);
  header.writeUInt32LE(2 * RATE, 28); // bytes a second
  header.set([2, 0, 16, 0], 32); // a sample is two bytes, 16 bits
  header.write("data", 36);
  header.writeUInt32LE(samples.length, 40);
  return Buffer.concat([header, samples]);
}

write("warm-start", "warm", 0.75, 0.16, [
  [0, 0],
  [0.13, 3],
]);
write("warm-end", "warm", 0.5, 0.12, [
  [0, 2],
  [0.1, 0],
]);
write("call-prelude", "warm", 2, 0.14, [
  [0, 2],
  [0.16, 4],
  [1, 2],
  [1.16, 4],
]);

/** Four beats each: a degree of the scale, or a rest. */
const patterns = ["0.2.", "2.1.", "01.2", "3.2.", "2.23", "1..0", "4.3.", "23.1", "0..3", "32.0"];
const BEAT = 0.3;

for (const tone of ["wood", "hollow"] as const) {
  for (const [index, pattern] of patterns.entries()) {
    const notes = pattern
      .split("")
      .flatMap((beat, at): Note[] => (beat === "." ? [] : [[at * BEAT, Number(beat)]]));
    write(`wait-${tone}-${String(index + 1).padStart(2, "0")}`, tone, 1.5, 0.07, notes);
  }
}
