import { useEffect, useEffectEvent } from "react";
import { rpc } from "#client/api/rpc.ts";
import { openWebAddress } from "#client/consent/open-web-address.ts";
import { promptAiConsent } from "#client/consent/prompt.ts";
import type { AiConsentStatus, AiRecipient } from "#contract/account/ai-consent.ts";
import { useI18n } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { useAction } from "#ui/hooks/use-action.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { confirmDestructive } from "#ui/settings/confirm-destructive.ts";

/** Nothing is shown ahead of the server: a permission counts as given once the server has it. */
export function useAiConsent() {
  const { t } = useI18n();
  const onFailure = { alert: t("AI data sharing"), fallback: t("Could not load permissions.") };
  const status = useLoad((signal) => rpc("aiConsent/status", {}, { signal }), {
    when: "once",
    fallback: onFailure.fallback,
  });
  const tellFailure = useEffectEvent((reason: string) =>
    showAlert(onFailure.alert, reason, [
      { text: t("Cancel"), style: "cancel" },
      { text: t("Retry"), onPress: status.retry },
    ]),
  );
  useEffect(() => {
    if (status.error) tellFailure(status.error);
  }, [status.error]);
  const changing = useAction();
  const opening = useAction();

  const show = (answer: AiConsentStatus) => status.set(() => answer);

  const revoke = (key: string | null) =>
    changing.run(async () => show(await rpc("aiConsent/revoke", { key })), onFailure);

  const allow = (recipient: AiRecipient) =>
    changing.run(async () => {
      if (!status.data || !(await promptAiConsent(recipient, status.data.privacyUrl))) return;
      const { scope, version } = status.data;
      show(await rpc("aiConsent/allow", { scope, version, keys: [recipient.key] }));
    }, onFailure);

  async function withdrawAll() {
    const isMeant = await confirmDestructive({
      title: t("Withdraw all permissions?"),
      message: t(
        "New mobile actions won't send data to these services. Runs already in progress and routines keep going until you stop them.",
      ),
      action: t("Withdraw"),
    });
    if (isMeant) await revoke(null);
  }

  const openPolicy = (url: string) =>
    opening.run(() => openWebAddress(url), { alert: onFailure.alert });

  return { status, isChanging: changing.isBusy, allow, revoke, withdrawAll, openPolicy };
}
