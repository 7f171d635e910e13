/** What stands where a name can't be shown, in the language of the interface. */
export interface IdentityLabels {
  bot: string;
  group: string;
  space: string;
  chats: string;
  routine: string;
  member: string;
  subagent: string;
  owner: string;
}

const letterOrNumber = /[\p{L}\p{N}]/u;

const wrappedInUnderscores = /^__[A-Za-z0-9_-]+__$/;
const uuid = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i;
const recordId = /^(?=.*\d)(?:c[a-z0-9]{24}|[a-z][a-z0-9]{23})$/;
const randomToken = /^(?=.*[a-z])(?=.*[A-Z])(?=.*\d)[A-Za-z0-9_-]{20,}$/;
const wordAndNumber = /^[A-Za-z_-]+\d+$/;
const capitalisedWords = /^[A-Za-z][a-z]*(?:[A-Z][a-z]+|\d|[_-][A-Za-z][a-z]+)*$/;

/** Whether a name is an identifier that some system made up and nobody should have to read. */
export function isOpaqueName(text: string): boolean {
  if (wrappedInUnderscores.test(text) || uuid.test(text) || recordId.test(text)) return true;
  return randomToken.test(text) && !wordAndNumber.test(text) && !capitalisedWords.test(text);
}

/** The name as people may see it, or the fallback when there is nothing readable in it. */
export function displayName(name: string | null | undefined, fallback: string): string {
  const trimmed = name?.trim() ?? "";
  return letterOrNumber.test(trimmed) && !isOpaqueName(trimmed) ? trimmed : fallback;
}

export interface Account {
  email?: string | null | undefined;
  name?: string | null | undefined;
  image?: string | null | undefined;
}

export interface AccountDisplay {
  label: string;
  initial: string | null;
  image: string | null;
}

export function accountDisplay(account: Account, fallback: string): AccountDisplay {
  const email = account.email?.trim() ?? "";
  const name = displayName(account.name, "");
  // Sign-up fills in the address as the name of those who gave none.
  const copied = [email, email.split("@", 1)[0]].some(
    (text) => text?.toLowerCase() === name.toLowerCase(),
  );
  const label = (email !== "" && copied ? "" : name) || email || fallback;
  const initial = letterOrNumber.exec(label)?.[0].toUpperCase() ?? null;
  return { label, initial, image: account.image || null };
}
