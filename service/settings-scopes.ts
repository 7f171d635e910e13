import type { SettingsScope, SpaceSetting } from "#contract/primitives.ts";
import type { Store } from "./store.ts";

export type SettingsScopes = ReturnType<typeof createSettingsScopes>;

/** A procedure's context will do. */
interface Caller {
  user: { id: string };
  space: { id: string };
}

/** Even in a shared space each person has settings of their own. */
const spaceOwner = ({ user, space }: Caller) => `${user.id}/${space.id}`;

/** Models, voice, approvals and the vault belong to the account, unless a space overrides them. */
export function createSettingsScopes(store: Store) {
  const overrides = store.table<{ id: string; settings: SpaceSetting[] }>("space-overrides");
  const cleaners: { setting: SpaceSetting; clean: (owner: string) => void }[] = [];

  const overridesOf = (caller: Caller) => overrides.get(spaceOwner(caller))?.settings ?? [];

  return {
    overridesOf,
    /** The key to store a setting under. Without a `scope`, that of the one in force in the space. */
    ownerOf(caller: Caller, setting: SpaceSetting, scope?: SettingsScope): string {
      const isOfSpace = scope ? scope === "space" : overridesOf(caller).includes(setting);
      return isOfSpace ? spaceOwner(caller) : caller.user.id;
    },
    setOverride(caller: Caller, setting: SpaceSetting, enabled: boolean): SpaceSetting[] {
      const id = spaceOwner(caller);
      const others = overridesOf(caller).filter((each) => each !== setting);
      return store.together(() => {
        for (const cleaner of cleaners)
          if (!enabled && cleaner.setting === setting) cleaner.clean(id);
        return overrides.save({ id, settings: enabled ? [...others, setting] : others }).settings;
      });
    },
    /** For a setting whose records are deleted when a space goes back to the account's. */
    onOverrideEnd(setting: SpaceSetting, clean: (owner: string) => void): void {
      cleaners.push({ setting, clean });
    },
  };
}
