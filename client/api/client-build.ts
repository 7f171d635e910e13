export interface ClientBuildHooks {
  headers: () => Readonly<Record<string, string>>;
  /** The server demands a newer client. Called for each call that it refused. */
  onUpdateRequired: () => void;
}

let hooks: ClientBuildHooks = { headers: () => ({}), onUpdateRequired() {} };

/** The shell, which knows its own build, calls this before the first request. */
export function configureClientBuild(installed: ClientBuildHooks): void {
  hooks = installed;
}

export const buildHeaders = (): Readonly<Record<string, string>> => hooks.headers();
export const noteUpdateRequired = (): void => hooks.onUpdateRequired();
