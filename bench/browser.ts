import { type BrowserContext, chromium, type Page } from "@playwright/test";
import { AI_DISCLOSURE_VERSION } from "#contract/account/ai-disclosures.ts";
import { type ServerOptions, startServer } from "#service/server.ts";

export interface Visit {
  /** As somebody who signed in on an earlier day. */
  signedIn?: boolean;
  /** Before the page is opened. */
  prepare?: (context: BrowserContext) => Promise<unknown>;
  /** How many times slower than it is the processor works. */
  slowdown?: number;
}

export interface Bench {
  /** A new page of the app: with an empty cache, and a processor as slow as an old phone's. */
  visit<Result>(visit: Visit, measure: (page: Page) => Promise<Result>): Promise<Result>;
  /** Calls a procedure of the service, as the person who is signed in. */
  call(procedure: string, input: object): Promise<{ id: string }>;
  close(): Promise<void>;
}

export const slowdown = 4;

export async function slowDown(page: Page, rate: number): Promise<void> {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send("Emulation.setCPUThrottlingRate", { rate });
}

export async function startBench(options?: ServerOptions): Promise<Bench> {
  const server = await startServer(options);
  const browser = await chromium.launch({ executablePath: process.env["CHROMIUM"] });
  const token = await signUp(server.url);
  return {
    async visit({ signedIn, prepare, slowdown: rate = slowdown }, measure) {
      const context = await browser.newContext({
        baseURL: server.url,
        viewport: { width: 390, height: 844 },
      });
      if (signedIn) await context.addInitScript(keepToken, token);
      await prepare?.(context);
      const page = await context.newPage();
      await slowDown(page, rate);
      const result = await measure(page);
      await context.close();
      return result;
    },
    call: (procedure, input) => call(server.url, token, procedure, input),
    async close() {
      await browser.close();
      await server.close();
    },
  };
}

/** In the page, where platform/device/secure-store.web.ts looks for it. */
const keepToken = (token: string) => localStorage.setItem("secure.velmorix.session_token", token);

/** The account has the chats that every new one gets. */
async function signUp(url: string): Promise<string> {
  const response = await fetch(`${url}/api/auth/sign-up/email`, {
    method: "POST",
    headers: { "content-type": "application/json" },
    body: JSON.stringify({ email: "ada@example.com", password: "correct horse", name: "Ada" }),
  });
  const token = response.headers.get("set-auth-token");
  if (!token) throw new Error(`No session: ${response.status}`);
  await allowModels(url, decodeURIComponent(token));
  return decodeURIComponent(token);
}

/** The question about it comes with the first message. */
async function allowModels(url: string, token: string): Promise<void> {
  const answer = { scope: "", version: AI_DISCLOSURE_VERSION, keys: ["model:example"] };
  await call(url, token, "aiConsent/allow", answer);
}

async function call(url: string, token: string, procedure: string, input: object) {
  const response = await fetch(`${url}/rpc/${procedure}`, {
    method: "POST",
    headers: { "content-type": "application/json", authorization: `Bearer ${token}` },
    body: JSON.stringify({ json: input }),
  });
  if (!response.ok) throw new Error(`${procedure} failed: ${await response.text()}`);
  return (await response.json()).json;
}
