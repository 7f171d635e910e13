import { useRouter } from "expo-router";
import type { SpaceSetting } from "#contract/primitives.ts";
import { useI18n } from "#i18n/t.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { confirmDestructive } from "#ui/settings/confirm-destructive.ts";
import { settingsRpc, settingsTarget } from "#ui/settings/settings-target.ts";

const screens = {
  models: "/models",
  voice: "/voice",
  confirmations: "/approvals",
  credentials: "/vault",
} as const;

/** The settings that a space has of its own. The others follow the account. */
export function useSpaceOverrides(spaceId: string) {
  const { t } = useI18n();
  const router = useRouter();
  const call = settingsRpc(settingsTarget(spaceId));
  const overrides = useLoad((signal) => call("spaceSettings/overrides", undefined, { signal }), {
    key: spaceId,
  });
  const saving = useAction();

  const open = (setting: SpaceSetting) =>
    router.navigate({ pathname: screens[setting], params: { spaceId } });

  async function customize(setting: SpaceSetting, enabled: boolean) {
    if (setting === "credentials" && !enabled) {
      const question = { title: t("Delete this Space's credentials?"), action: t("Delete") };
      if (!(await confirmDestructive(question))) return;
    }
    await saving.run(
      async (hasFocus) => {
        const saved = await call("spaceSettings/setOverride", { setting, enabled });
        overrides.set(() => saved);
        // The approvals' rows appear on this screen itself.
        if (enabled && setting !== "confirmations" && hasFocus()) open(setting);
      },
      { fallback: t("Could not save that preference") },
    );
  }

  return { overrides, saving, customize, open };
}
