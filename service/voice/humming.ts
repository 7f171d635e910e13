// This server can't speak. It hums instead: one note for each word.

const MAX_NOTES = 16;

/** In hertz. Short texts hum as long as three words, so that they can be heard at all. */
function notesOf(text: string): number[] {
  const lengths = text.split(/\s+/, MAX_NOTES).map((word) => word.length);
  return [...lengths, 2, 0].map((length) => 278 + 55.5 * (length % 4));
}

/** One note after another, each a fifth of a second of 16-bit samples at 16 kHz. */
export const pcmHumming = (text: string): Buffer[] =>
  notesOf(text).map((pitch) => {
    const samples = Int16Array.from({ length: 3200 }, (_, index) => {
      const swell = Math.sin((Math.PI * index) / 3200);
      return 3000 * swell * Math.sin((2 * Math.PI * pitch * index) / 16_000);
    });
    return Buffer.from(samples.buffer);
  });

/** How loud each frame of a note is. Four steps less are half as loud. */
const swell = [180, 190, 192, 190, 184, 170];

/** The same as an MP3. */
export const mpegHumming = (text: string): Buffer =>
  Buffer.concat(notesOf(text).flatMap((pitch) => swell.map((gain) => mpegFrame(pitch, gain))));

const bits = (value: number, width: number) => value.toString(2).padStart(width, "0");

/** 36 ms of MPEG-1 Layer III, mono, 32 kHz, 32 kbit/s, in which one line of the spectrum sounds. */
function mpegFrame(pitch: number, gain: number): Buffer {
  const line = Math.round((pitch * 576) / 16_000);
  // Lines come in fours, a bit each and 0 for one that sounds, followed by that one's sign.
  const spectrum = `${"1111".repeat(line >> 2)}${bits(0b1111 ^ (0b1000 >> (line % 4)), 4)}0`;
  // Its length, no large values, its gain, nothing else, and the table of the plain code above.
  const granule = `${bits(spectrum.length, 12)}${bits(0, 9)}${bits(gain, 8)}${bits(0, 29)}1`;
  const frame = [bits(0xff_fb_18_c0, 32), bits(0, 18), granule, granule, spectrum, spectrum];
  const bytes =
    frame
      .join("")
      .padEnd(144 * 8, "0")
      .match(/.{8}/g) ?? [];
  return Buffer.from(bytes.map((byte) => Number.parseInt(byte, 2)));
}
