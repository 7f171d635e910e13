/*
 * Tests how artifact files are downloaded, kept on the device and read back, against a service set
 * up for each test. Each test uploads a small file and passes the resulting request to the cache
 * or share functions, then checks the contents, the requests or the files left behind. Faults set
 * on the service cut off, refuse or hold its answers. The previews folder is removed after each
 * test, so that no copy carries over.
 */
import { afterEach, expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import {
  integrationsCacheScope,
  persistedIntegrationsCacheScope,
} from "#client/saved/cache-scope.ts";
import { clearSpace } from "#client/session/space.ts";
import { files } from "#platform/device/files.ts";
import { watchCalls } from "#tests/network.ts";
import { serviceForEachTest } from "#tests/service.ts";
import {
  type ArtifactRequest,
  cacheMobileArtifact,
  imageArtifactPreview,
  knownImagePreview,
  readMobileArtifactText,
} from "./artifact-cache.ts";
import { openMobileArtifact } from "./share-artifact.ts";

// Answers as if nothing could be shared, which the last test relies on.
vi.mock("#platform/device/share.ts", () => ({ shareFile: async () => false }));
// The uploaded bytes are text even where a test calls them a PNG, so the size has to be given.
vi.mock("#platform/media/image-size.ts", () => ({
  imageSize: async () => ({ width: 3, height: 2 }),
}));

const service = serviceForEachTest();
afterEach(() => {
  vi.restoreAllMocks();
  files.remove("cache/artifact-previews");
});

async function upload(): Promise<ArtifactRequest> {
  const thread = { botId: service.botId };
  // The umlaut, the ß and the emoji take several bytes each in UTF-8, so a wrong decoding would
  // show.
  const contentBase64 = Buffer.from("Grüße 😀").toString("base64");
  const file = { name: "a.txt", mimeType: "text/plain", contentBase64 };
  return [thread, (await rpc("artifacts/create", { ...thread, ...file })).id, file.mimeType];
}

test("a file is downloaded once, and again when its copy is gone or isn't its own", async () => {
  const request = await upload();
  const requests = vi.spyOn(globalThis, "fetch");
  const read = () => readMobileArtifactText(...request);
  // Both reads start before either has finished and must share one download.
  expect(await Promise.all([read(), read()])).toEqual(["Grüße 😀", "Grüße 😀"]);
  const path = await cacheMobileArtifact(...request);
  expect(requests).toHaveBeenCalledTimes(2); // who is signed in, and the file

  // Three ways to spoil the copy: a key that belongs to another file, a key cut off in the middle,
  // and an intact key whose file is gone. The wrong contents written first must not come back in
  // any of them.
  for (const key of ['{"key":"another"}', '{"ke', undefined]) {
    files.writeBase64(path, "AAAA");
    if (key) files.writeText(`${path}.json`, key);
    else files.remove(path);
    expect(await read()).toBe("Grüße 😀");
  }
});

test("the row of a picture whose copy is gone keeps its size, and downloads it again", async () => {
  const [thread, id] = await upload();
  const request: ArtifactRequest = [thread, id, "image/png"];
  const first = await imageArtifactPreview(...request);
  expect(knownImagePreview(...request)).toEqual(first);
  files.remove("cache/artifact-previews");
  // The size is still known without the file, so the row can keep its height. Only the uri goes.
  expect(knownImagePreview(...request)).toEqual({ ...first, uri: undefined });
  const second = await imageArtifactPreview(...request);
  expect(knownImagePreview(...request)).toEqual(second);
});

test.each(["me", "artifacts/get"])("after %s was cut off, a retry works", async (procedure) => {
  const request = await upload();
  // The first attempt has to fail as a whole. The retry shows that the failure isn't kept and
  // handed out again.
  await service.fault({ procedure, lost: true });
  await expect(cacheMobileArtifact(...request)).rejects.toThrow(Error);
  expect(await readMobileArtifactText(...request)).toBe("Grüße 😀");
});

test("whose files these are is known from before while the server is away", async () => {
  const request = await upload();
  await integrationsCacheScope();
  // The scope is saved some time after it is known. The server may only go away once that has
  // happened.
  await vi.waitUntil(persistedIntegrationsCacheScope);
  await service.fault({ procedure: "me", status: 503 });
  expect(await readMobileArtifactText(...request)).toBe("Grüße 😀");
});

test("a download that ends in another space writes nothing", async () => {
  // A finished copy from before, so that the comparison at the end also shows that existing files
  // stay.
  await cacheMobileArtifact(...(await upload()));
  const before = files.list("cache/artifact-previews");
  const request = await upload();
  await service.fault({ procedure: "artifacts/get", held: true });
  const calls = watchCalls(/^artifacts\/get/);
  // Caught at once, so that the rejection isn't reported as unhandled while the test is busy
  // elsewhere. The outcome becomes a text to match.
  const outcome = cacheMobileArtifact(...request).catch(String);
  // The request must be under way before the space is cleared, or the change wouldn't fall within
  // the download.
  await vi.waitUntil(() => calls.length > 0);
  await clearSpace();
  await service.release();
  expect(await outcome).toMatch("Artifact session changed");
  expect(files.list("cache/artifact-previews")).toEqual(before);
});

test("without a share sheet the copy stays, inside its folder", async () => {
  const [thread, id] = await upload();
  // Used as a path, this name would lead out of the folder. The copy is called `attachment`
  // instead, while the message still shows the name as given.
  await expect(openMobileArtifact(thread, id, "/..", "x/y")).rejects.toThrow("Saved /.. locally");
  const copies = files.list("cache/artifact-shares").map(({ path }) => path);
  expect(copies).toEqual([`cache/artifact-shares/${id}/attachment`]);
});
