import { beforeEach, expect, test, vi } from "vitest";
import { person, serviceForEachTest } from "#tests/service.ts";
import { signUp } from "../account/sign-in.ts";
import { loadSessionToken } from "../session/session.ts";
import { selectedSpaceId, selectSpace } from "../session/space.ts";
import { notePlace } from "./note-place.ts";
import { rpc } from "./rpc.ts";

const service = serviceForEachTest();
const otherSpace = async () => (await rpc("spaces/create", { name: "Garden" })).id;

beforeEach(() => selectSpace(service.spaceId));

test("a later call goes where the action began, and never out for the next person", async () => {
  const place = notePlace();
  await selectSpace(await otherSpace());
  expect((await rpc("spaces/list", {}, await place())).current.id).toBe(service.spaceId);
  await signUp("bea@example.com", person.password, "Bea");
  await expect(place().then((options) => rpc("spaces/list", {}, options))).rejects.toThrow(
    "Something went wrong",
  );
});

test("a session that has ended leads to the sign-in", async () => {
  const place = notePlace();
  for (const procedure of ["bots/list", "spaces/list"]) {
    await service.fault({ procedure, status: 401, message: "Sign in again" });
  }
  await expect(rpc("bots/list", {}, await place())).rejects.toThrow("Sign in again");
  await vi.waitFor(async () => expect(await loadSessionToken()).toBe(""));
});

test("a space that was deleted on another device is given up, and the action can go on", async () => {
  await selectSpace(await otherSpace());
  const place = notePlace();
  await rpc("spaces/remove", { spaceId: selectedSpaceId()! });
  await expect(rpc("bots/list", {}, await place())).rejects.toThrow("Sign in again");
  expect(await rpc("spaces/create", { name: "Club" }, await place())).toMatchObject({
    name: "Club",
  });
});
