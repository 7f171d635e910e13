/*
 * Gives the pills and the sheet their shared wording for a job's title and its stages, in the
 * language of the passed `t`.
 */
import type { ComputerUpdate } from "#contract/computers/computer.ts";
import type { Translate } from "#i18n/t.ts";
import { computerUpdateNeedsAttention } from "#shared/computer/computer-updates.ts";

export function updateTitle(job: ComputerUpdate, t: Translate): string {
  const { action, mode, name } = job;
  const isRecovery = action === "recover";
  // Checked first, so a failed job gets the short title whatever its mode, without a name.
  if (computerUpdateNeedsAttention(job)) {
    return isRecovery ? t("Recovery failed") : t("Update failed");
  }
  if (mode === "team") {
    return isRecovery ? t("Recovering Team Computer") : t("Updating Team Computer");
  }
  return isRecovery
    ? t("Recovering {name}’s Computer", { name })
    : t("Updating {name}’s Computer", { name });
}

/**
 * The `Record` type makes a stage without a label a type error.
 */
export const stageLabels = (t: Translate): Record<ComputerUpdate["stage"], string> => ({
  preparing: t("Getting ready"),
  saving: t("Saving your workspace"),
  recreating: t("Recreating the computer"),
  restoring: t("Restoring your workspace"),
  reconnecting: t("Reconnecting"),
});
