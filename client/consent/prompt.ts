import type { AiRecipient } from "#contract/account/ai-consent.ts";
import { AI_DATA_DISCLOSURES } from "#contract/account/ai-disclosures.ts";
import { t } from "#i18n/t.ts";
import { type AlertButton, askAlert } from "#platform/controls/alert.tsx";
import { appState } from "#platform/runtime/app-state.ts";
import { openWebAddress } from "./open-web-address.ts";

/** An address that opened without the app leaving the foreground has been seen after this time. */
export const FOREGROUND_FALLBACK_MS = 400;

const device = {
  askAlert,
  appState,
  openAddress: (address: string): Promise<unknown> => openWebAddress(address),
};

/**
 * Asks whether one AI service may receive data. The alert comes back after a visit to the privacy
 * page, so that whoever waits for the answer gets one. Never fails.
 */
export async function promptAiConsent(
  recipient: AiRecipient,
  privacyUrl?: string | null,
  on: typeof device = device,
): Promise<boolean> {
  const title = t("Share data with {name}?", { name: recipient.name });
  const message = [
    recipient.detail,
    t(AI_DATA_DISCLOSURES[recipient.use]),
    t("You can turn this off in Account → AI data sharing."),
  ];
  const buttons: AlertButton[] = [
    // A key may just have sent the message: one more Return must not share anything.
    { text: t("Not now"), style: "cancel", isPreferred: true },
    ...(privacyUrl ? [{ text: t("Privacy policy"), isLink: true }] : []),
    { text: t("Allow"), isGuarded: true },
  ];
  const text = message.filter(Boolean).join("\n\n");
  for (;;) {
    const answer = await on.askAlert(title, text, buttons, { cancelable: true });
    if (!privacyUrl || answer !== 1) return answer === buttons.length - 1;
    await visit(privacyUrl, on);
  }
}

/** Resolves when the person is back, or when nothing opened. */
function visit(address: string, on: typeof device): Promise<void> {
  return new Promise((resolve) => {
    let hasLeft = on.appState.current() !== "active";
    const stopWatching = on.appState.onChange((state) => {
      if (state === "active") comeBack();
      else hasLeft = true;
    });
    const fallback = setTimeout(() => {
      if (!hasLeft && on.appState.current() === "active") comeBack();
    }, FOREGROUND_FALLBACK_MS);

    function comeBack() {
      stopWatching();
      clearTimeout(fallback);
      setTimeout(resolve, 0); // an alert shown while the app is still coming up would be lost
    }
    on.openAddress(address).catch(comeBack);
  });
}
