/*
 * Keeps the credentials of an account or of one of its spaces, and gives a secret back only after
 * a recent confirmation of identity. Each owner has one row with the whole list in it: find gets
 * that row, and put and remove write back a changed copy. Secrets are sealed together with their
 * owner and name, so reveal has to build the same place string as put.
 */
import { ORPCError } from "@orpc/server";
import { IDENTITY_CONFIRMATION_REQUIRED } from "#contract/account/security.ts";
import type { SettingsScopeInput } from "#contract/primitives.ts";
import { decodeLoginSecret } from "#contract/tools/logins.ts";
import {
  BotSecretDestination,
  type BotSecretMetadata,
  type VaultPutInput,
} from "#contract/tools/secrets.ts";
import { type Context, notFound, ok, type Procedures, refuse, type Service } from "../context.ts";

interface Vault {
  /** The owner: an account, or one of its spaces. */
  id: string;
  /**
   * The secret is missing from the example credential, which can be listed but not revealed.
   */
  credentials: (BotSecretMetadata & { sealed?: string })[];
}

const confirmationLifetime = 5 * 60_000;

/** Credentials that bots may use. The lists' output schema leaves the sealed secret out. */
export function vault({ store, scopes, secrets }: Service) {
  const vaults = store.table<Vault>("vaults");
  // When an override of this setting ends, the vault kept for its owner is removed with it.
  scopes.onOverrideEnd("credentials", (owner) => vaults.remove(owner));

  function find(context: Context, input: SettingsScopeInput | undefined): Vault {
    const id = scopes.ownerOf(context, "credentials", input?.scope);
    const { createdAt } = context.user;
    // An account begins with a credential of no kind, as older servers have stored them.
    const old = { name: "Old printer", origin: "https://printer.example", auth: null };
    // Only an account's own vault begins with the example; that of a space begins empty. Reading
    // saves nothing. Once put or remove has stored a row, that row counts, even with an empty
    // list, so a removed example doesn't come back.
    const examples = id === context.user.id ? [{ ...old, createdAt, updatedAt: createdAt }] : [];
    return vaults.get(id) ?? { id, credentials: examples };
  }

  const credentialIn = ({ credentials }: Vault, name: string) =>
    credentials.find((credential) => credential.name === name);

  return {
    vault: {
      list: ({ input, context }) => find(context, input).credentials,
      put({ input, context }) {
        checkCredential(input);
        const { destination, value } = input;
        const own = find(context, input);
        const old = credentialIn(own, destination.name);
        const updatedAt = new Date().toISOString();
        // Both the owner and the name are part of the seal. A secret sealed under "u1/Printer"
        // opens under that place alone, so a credential can't be renamed without sealing it anew.
        const sealed = secrets.seal(value, `${own.id}/${destination.name}`);
        const saved = { ...destination, createdAt: old?.createdAt ?? updatedAt, updatedAt, sealed };
        // A known name is replaced where it stands and keeps its creation time; a new one goes to
        // the end. That way put never adds a name twice.
        const credentials = old
          ? own.credentials.with(own.credentials.indexOf(old), saved)
          : [...own.credentials, saved];
        vaults.save({ ...own, credentials });
        return saved;
      },
      reveal({ input, context }) {
        checkConfirmed(context);
        const own = find(context, input);
        // An unknown name gives an empty object, so it ends as not found, just like a credential
        // without a secret.
        const { sealed, auth } = credentialIn(own, input.name) ?? {};
        const value = secrets.open(
          sealed ?? notFound("This credential"),
          `${own.id}/${input.name}`,
        );
        return auth?.type === "login" ? decodeLoginSecret(value) : { value };
      },
      remove({ input, context }) {
        const own = find(context, input);
        const old = credentialIn(own, input.name) ?? notFound("This credential");
        vaults.save({ ...own, credentials: own.credentials.filter((each) => each !== old) });
        return ok;
      },
    },
  } satisfies Procedures;
}

function checkCredential({ destination, value }: VaultPutInput) {
  // Only the first problem is told. The parsed result isn't used: put stores the destination as it
  // came.
  const message = BotSecretDestination.safeParse(destination).error?.issues[0]?.message;
  if (message) refuse(message);
  try {
    // A trial whose result is dropped: a login that can't be decoded now couldn't be revealed
    // later either.
    if (destination.auth.type === "login") decodeLoginSecret(value);
  } catch {
    refuse("This login can't be read");
  }
}

function checkConfirmed({ confirmedAt }: Context) {
  // A missing time is turned down, and so is an unreadable one, because a comparison with NaN is
  // false. A confirmation exactly five minutes old is already too old.
  if (confirmedAt && Date.now() - Date.parse(confirmedAt) < confirmationLifetime) return;
  throw new ORPCError(IDENTITY_CONFIRMATION_REQUIRED, { status: 403, message: "Confirm it's you" });
}
