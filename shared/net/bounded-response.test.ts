/*
 * Feeds hand-made streams to the bounded JSON reader and checks where it stops: at the limit, at
 * an announced length, at text that is no JSON, at an abort and at a limit that makes no sense.
 */
import { expect, test, vi } from "vitest";
import { readBoundedJsonResponse, ResponseBodyTooLargeError } from "./bounded-response.ts";

function streamed(chunks: readonly Uint8Array[], cancel = () => {}) {
  const waiting = [...chunks];
  return new ReadableStream<Uint8Array>({
    // One chunk for each pull, so the reader meets the borders exactly as the test drew them.
    pull(controller) {
      const chunk = waiting.shift();
      if (chunk) controller.enqueue(chunk);
      else controller.close();
    },
    cancel,
  });
}

test("a body of exactly the limit is read, also when a character lies across two chunks", async () => {
  const bytes = new TextEncoder().encode('"né"');
  // The text takes five bytes, as "é" needs two, and the cut after the third splits it. The empty
  // chunk between must not end the read. A body can be read once, so each call gets a new
  // response.
  const reply = () => new Response(streamed([bytes.slice(0, 3), new Uint8Array(), bytes.slice(3)]));
  expect(await readBoundedJsonResponse(reply(), bytes.length)).toBe("né");
  await expect(readBoundedJsonResponse(reply(), bytes.length - 1)).rejects.toThrow(
    new ResponseBodyTooLargeError(bytes.length - 1),
  );
});

test("a body that is announced as too long is not read", async () => {
  const cancel = vi.fn<() => void>();
  // 17 against a limit of 16 decides before a reader is taken, and the stream is cancelled
  // instead.
  const headers = { "content-length": "17" };
  const reply = new Response(streamed([new Uint8Array(17)], cancel), { headers });
  await expect(readBoundedJsonResponse(reply, 16)).rejects.toThrow("exceeds 16 bytes");
  expect(cancel).toHaveBeenCalledOnce();
});

test.for([new Response(null), new Response(""), new Response("<html>")])(
  "what is no JSON is a syntax error",
  async (reply) => {
    await expect(readBoundedJsonResponse(reply, 100)).rejects.toThrow(SyntaxError);
  },
);

test("an abort ends a read that would wait for ever, with its reason", async () => {
  const controller = new AbortController();
  const reading = readBoundedJsonResponse(
    new Response(new ReadableStream({})),
    100,
    controller.signal,
  );
  controller.abort(new Error("Too late"));
  await expect(reading).rejects.toThrow("Too late");
});

// Zero and -1 fail for their sign, 1.5 because it is no integer.
test.for([0, -1, 1.5])("a limit of %s is refused", async (limit) => {
  await expect(readBoundedJsonResponse(new Response("1"), limit)).rejects.toThrow(
    "Response body limit must be a positive integer",
  );
});
