import { spawn } from "node:child_process";
import { once } from "node:events";
import { readFileSync } from "node:fs";
import { createServer } from "node:http";
import { networkInterfaces } from "node:os";
import { expect, onTestFinished, test, vi } from "vitest";

async function freePort() {
  const server = createServer();
  await once(server.listen(0), "listening");
  const { port } = Object(server.address());
  await once(server.close(), "close");
  return port;
}

test("npm run dev shows the code to this machine alone", async () => {
  const { command, env } = JSON.parse(readFileSync("package.json", "utf8")).wireit.dev;
  const port = await freePort();
  const PATH = `node_modules/.bin:${process.env["PATH"]}`;
  const options = { shell: true, detached: true, env: { ...process.env, ...env, CI: "1", PATH } };
  const { pid } = spawn(`${command} --port ${port}`, options);
  onTestFinished(() => void process.kill(-pid!));

  const ask = (host: string) => fetch(`http://${host}:${port}/json/list`);
  await vi.waitFor(() => ask("127.0.0.1"), { timeout: 50_000 });
  const seenByOthers = Object.values(networkInterfaces())
    .flatMap((each) => each ?? [])
    .filter(({ family, internal }) => family === "IPv4" && !internal);
  const answers = await Promise.allSettled(seenByOthers.map(({ address }) => ask(address)));
  expect(answers.filter(({ status }) => status === "fulfilled")).toEqual([]);
});
