import type { AccountSecurity } from "#contract/account/security.ts";
import type { Action } from "#ui/hooks/use-action.ts";
import type { Load } from "#ui/hooks/use-load.ts";

/** What the parts of the account screen share that deal with proving who one is. */
export interface SecurityProps {
  security: Load<AccountSecurity>;
  action: Action;
  /** Also true while the person signs out. */
  isBusy: boolean;
}
