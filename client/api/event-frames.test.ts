import { expect, test } from "vitest";
import { createFrameCutter, frameData } from "./event-frames.ts";

const bytes = (text: string) => new TextEncoder().encode(text);

function cut(text: string, size: number, limit = 1_000_000) {
  const frames: string[] = [];
  const take = createFrameCutter(limit, (frame) => void frames.push(frameData(frame)));
  const all = bytes(text);
  for (let start = 0; start < all.length; start += size) take(all.subarray(start, start + size));
  return frames;
}

const long = "x".repeat(3000);

test("frames are whole and in order, wherever the stream is cut", () => {
  const stream = `: hello\n\nevent: message\ndata: {"a":\ndata: "é${long}"}\nid: 3\n\ndata:2\n\ndata: cut`;
  for (const size of [1, 2, 3, 7, 1000, 10_000]) {
    const frames = ["", `{"a":"é${long}"}`, "2"];
    expect(cut(stream, size)).toEqual(frames);
    expect(cut(stream.replaceAll("\n", "\r\n"), size)).toEqual(frames);
  }
});

test("a frame may be as long as the limit", () => {
  const frame = "data: 12\n\n";
  for (const size of [1, 100]) {
    expect(cut(frame + frame, size, frame.length)).toEqual(["12", "12"]);
    expect(() => cut(frame, size, frame.length - 1)).toThrow("Thread SSE frame exceeds 9 bytes");
  }
});
