import type { ComputerMode } from "#contract/bots/bot.ts";
import type { ComputerStatus } from "#contract/computers/computer.ts";
import { t as translate, type Translate } from "#i18n/t.ts";
import { holdsControl } from "./computer-state.ts";

/** Stands in the place of the screen. */
export function previewPlaceholder(
  state: ComputerStatus["state"] | undefined,
  isBooting: boolean,
  t: Translate = translate,
): string {
  if (state === "booting" || isBooting) return t("Booting live desktop…");
  if (state === undefined || state === "running") return t("Connecting…");
  if (state === "suspended") return t("Computer is asleep. Take control to wake it.");
  return state === "error" ? t("Computer failed to boot") : t("Computer is stopped");
}

export const computerLabel = (
  mode: ComputerMode | undefined,
  name: string,
  t: Translate = translate,
): string => (mode === "dedicated" ? t("{name}’s computer", { name }) : t("Team Computer"));

/** The line under the preview. */
export function controlLabel(
  status: ComputerStatus | null,
  name: string,
  botId: string,
  t: Translate = translate,
): string {
  if (status?.busyBotName) return t("{name} is using it", { name: status.busyBotName });
  if (holdsControl(status, botId)) return t("You have control");
  return status?.state === "suspended" ? t("Asleep") : computerLabel(status?.mode, name, t);
}
