/*
 * Tries createOnce against a test service that loses answers, refuses calls or sees the space
 * change between two tries. Spaces serve as the thing to be made in the first two tests, bots in
 * the last, since only bots depend on the selected space.
 */
import { expect, test } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { selectSpace } from "#client/session/space.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { createOnce } from "./create-once.ts";

const service = serviceForEachTest({ upTo: "space" });

const spacesNamed = async (wanted: string) =>
  (await rpc("spaces/list")).spaces.filter(({ name }) => name === wanted);

/**
 * Keeps one createOnce for all tries, as the memory of a failed try lives inside it.
 */
function form() {
  const createSpace = createOnce(async () => (await rpc("spaces/list")).spaces);
  return (name: string) =>
    createSpace({
      create: (options) => rpc("spaces/create", { name }, { ...options, timeoutMs: 500 }),
      isIt: (listed) => listed.name === name,
    });
}

test("a second try finds what the first one made without an answer", async () => {
  await rpc("spaces/create", { name: "Garden" }); // was there before, and isn't meant
  const create = form();
  // The service makes the space but its answer never arrives, so the caller can't tell this from a
  // failure.
  await service.fault({ procedure: "spaces/create", lost: true });
  await expect(create("Garden")).rejects.toThrow("Could not reach the server");
  const { made } = await create("Garden");
  // The first Garden is the old one and the second came from the lost try. Nothing may follow, or
  // the second try would have made another.
  const [, second, ...others] = await spacesNamed("Garden");
  expect([second?.id, others]).toEqual([made.id, []]);
});

test("a second try makes what the first one didn't", async () => {
  const create = form();
  await service.fault({ procedure: "spaces/create", status: 503 });
  await expect(create("Garden")).rejects.toThrow("Something went wrong");
  await create("Garden");
  // The success before it cleared the memory of the failed try, so this makes a second Garden
  // instead of returning the first.
  await create("Garden"); // asked for anew
  expect(await spacesNamed("Garden")).toHaveLength(2);
});

test.each(["while the first try begins", "after it"])(
  "a bot of the same name isn't taken for the new one in a space that is selected %s",
  async (when) => {
    const garden = await rpc("spaces/create", { name: "Garden" });
    const makeBot = createOnce(async () => {
      const bots = await rpc("bots/list");
      // The space changes after the list was read but before the creation is sent, which is why
      // the place is noted ahead of the list.
      if (when !== "after it") await selectSpace(garden.id);
      return bots;
    });
    const create = () =>
      makeBot({
        create: (options) => rpc("bots/create", { name: "Vera" }, options),
        isIt: ({ name }) => name === "Vera",
      });
    await service.fault({ procedure: "bots/create", status: 503 });
    await expect(create()).rejects.toThrow("Something went wrong");
    await selectSpace(garden.id);
    const other = await rpc("bots/create", { name: "Vera" });
    // The other Vera is new and has the right name, but in another space the old list no longer
    // counts. A fresh list is taken and a bot of its own is made.
    expect((await create()).made.id).not.toBe(other.id);
  },
);
