import { ORPCError } from "@orpc/server";
import type { appContract } from "#contract/catalogue/app-contract.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import type { Runner } from "./agent/runner.ts";
import type { Chats, SpaceRow } from "./chats.ts";
import type { Faults } from "./faults.ts";
import type { Handlers } from "./implement.ts";
import type { SecretBox } from "./secret-box.ts";
import type { SettingsScopes } from "./settings-scopes.ts";
import type { User } from "./sign-in/auth.ts";
import type { Store } from "./store.ts";
import type { Threads } from "./threads.ts";
import type { VoiceProviders } from "./voice/providers.ts";
import type { VoiceStreams } from "./voice/stream.ts";

/** Who calls, and in which space. */
export interface Context {
  user: User;
  space: SpaceRow;
  /** This server's address as the caller reaches it, for links to the server's own pages. */
  origin: string;
  /** When the caller last proved who they are, in this session. */
  confirmedAt?: string | undefined;
  /** Aborts when the caller's session ends. */
  sessionEnd?: AbortSignal | undefined;
}

/** What procedures work with. */
export interface Service {
  store: Store;
  threads: Threads;
  chats: Chats;
  runner: Runner;
  scopes: SettingsScopes;
  secrets: SecretBox;
  voiceProviders: VoiceProviders;
  voiceStreams: VoiceStreams;
  faults: Faults;
  /** How long things take: 1 is as in life, 0 is at once. */
  pace: number;
  /** Whether the service plays a managed deployment, and not a self-hosted one. */
  managed: boolean;
}

export type Procedures = Handlers<typeof appContract, Context>;

export const ok = { ok: true } as const;

export function refuse(message: string): never {
  throw new ORPCError("BAD_REQUEST", { message });
}

export function notFound(what: string): never {
  throw new ORPCError("NOT_FOUND", { message: `${what} was not found` });
}

/** Null stands for no section, which every space has. */
export function checkSection({ chats }: Service, { space }: Context, id?: string | null) {
  if (id && chats.sections.get(id)?.spaceId !== space.id) notFound("This section");
}

export function botFor({ chats }: Service, { space }: Context, botId: string) {
  const bot = chats.bots.get(botId);
  return bot?.spaceId === space.id ? bot : notFound("This bot");
}

export function threadFor({ chats }: Service, { space }: Context, target: ThreadTarget) {
  return chats.findThread(space, target) ?? notFound("This chat");
}
