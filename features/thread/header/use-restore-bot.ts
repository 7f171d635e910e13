import { useNavigation } from "expo-router";
import type { NavigationProp, ParamListBase } from "expo-router/react-navigation";
import { restoreArchivedBot } from "#client/chats/chat-operations.ts";
import { useI18n } from "#i18n/t.ts";
import { useAction } from "#ui/hooks/use-action.ts";

/** Brings an archived bot back. Its chat stays open and can be written in from then on. */
export function useRestoreBot(botId: string | undefined) {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { t } = useI18n();
  const { isBusy, run } = useAction();

  async function restore() {
    if (!botId) return;
    await run(
      async () => {
        await restoreArchivedBot(botId);
        navigation.setParams({ readOnly: "0" }); // of this chat, whatever has been opened since
      },
      { alert: t("Could not restore bot") },
    );
  }

  return { isRestoring: isBusy, restore };
}
