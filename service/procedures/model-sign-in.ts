/*
 * Acts out a sign-in at a model provider, with its state held in memory from begin to finish.
 * Begin stores a login under a random id, a provider with the "auth-url" mode then needs a code,
 * and completeOAuth is polled until it says ready. Only then does finishOAuth store the
 * connection. Each step after the first finds the login by its id and the user who began it.
 */
import { randomUUID } from "node:crypto";
import type { ModelConnectInput } from "#contract/models/connections.ts";
import { type Context, notFound, ok, type Procedures, refuse, type Service } from "../context.ts";
import { connect } from "../models/connect.ts";
import { exampleModels } from "../models/example-models.ts";
import { modelSettings } from "../models/model-settings.ts";

interface Login {
  userId: string;
  /** The connection that is stored at the end. */
  input: ModelConnectInput;
  expiresAt: number;
  /**
   * A login in "auth-url" mode starts at "needs code", any other at "waiting". A submitted code
   * moves it to "waiting" or "denied".
   */
  state: "needs code" | "waiting" | "denied";
  /**
   * How often completeOAuth was asked while the login was waiting.
   */
  checks: number;
}

const EXPIRES_IN_SECONDS = 900;
const PENDING_CHECKS = 2;

/**
 * With two pending checks, the first and second poll answer "pending" and the third, with checks
 * at 3, answers "ready".
 */
const isReady = ({ state, checks }: Login) => state === "waiting" && checks > PENDING_CHECKS;

/**
 * Plays the sign-in at a model provider. Its page has to be an https one, which this server can't
 * serve, so the address leads nowhere. Any code will do: "wrong" is refused, and after "denied" the
 * provider says no.
 */
export function modelSignIn(service: Service) {
  const models = modelSettings(service);
  // Lives as long as this service instance; a restart forgets the sign-ins under way.
  const logins = new Map<string, Login>();

  function find({ user }: Context, loginId: string): Login {
    const login = logins.get(loginId);
    // An unknown, foreign or expired login gives the same answer, so a caller can't tell which it
    // was.
    return login?.userId === user.id && login.expiresAt > Date.now()
      ? login
      : notFound("This sign-in");
  }

  return {
    models: {
      beginOAuth({ input, context }) {
        const { provider } = input;
        const mode =
          exampleModels.find((model) => model.provider === provider)?.signIn ??
          refuse("This provider has no sign-in.");
        const loginId = randomUUID();
        logins.set(loginId, {
          userId: context.user.id,
          input,
          expiresAt: Date.now() + EXPIRES_IN_SECONDS * 1000,
          state: mode === "auth-url" ? "needs code" : "waiting",
          checks: 0,
        });
        const verificationUri = `https://${provider}.example/sign-in`;
        const begun = { loginId, provider, verificationUri, expiresInSeconds: EXPIRES_IN_SECONDS };
        return mode === "auth-url" ? { ...begun, mode } : { ...begun, mode, userCode: "WDJB-MJHT" };
      },
      submitOAuthCode({ input: { loginId, code }, context }) {
        const login = find(context, loginId);
        // The refusal comes before the state changes, so the user can try another code with the
        // same login.
        if (code === "wrong") refuse("That code was not accepted.");
        login.state = code === "denied" ? "denied" : "waiting";
        return ok;
      },
      completeOAuth({ input, context }) {
        const login = find(context, input.loginId);
        if (login.state === "denied")
          return { status: "error", error: "The sign-in was declined." };
        if (login.state === "waiting") login.checks += 1;
        return isReady(login) ? { status: "ready" } : { status: "pending" };
      },
      finishOAuth({ input, context }) {
        const login = find(context, input.loginId);
        // Asking here adds no check, so a client that never polled completeOAuth can't finish.
        if (!isReady(login)) refuse("The sign-in is not complete.");
        // Removed before connecting, so one login can't be finished twice; if connect fails, the
        // sign-in has to begin again.
        logins.delete(input.loginId);
        return connect(models, context, login.input, true);
      },
      cancelOAuth({ input: { loginId }, context }) {
        // A login that is gone or belongs to someone else is left alone, and the answer is ok all
        // the same.
        if (logins.get(loginId)?.userId === context.user.id) logins.delete(loginId);
        return ok;
      },
    },
  } satisfies Procedures;
}
