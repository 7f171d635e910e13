import { useNavigation } from "expo-router";
import type { NavigationProp, ParamListBase } from "expo-router/react-navigation";
import { useState } from "react";
import { errorText } from "#client/errors/error-text.ts";
import { notifyArchivedChatsChanged } from "#client/stores/archived-chats.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { restoreArchivedBot } from "#ui/saving/restore-bot.ts";

/** Brings an archived bot back. Its chat stays open and can be written in from then on. */
export function useRestoreBot(botId: string | undefined) {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const [isRestoring, setIsRestoring] = useState(false);

  async function restore() {
    if (!botId || isRestoring) return;
    setIsRestoring(true);
    try {
      await restoreArchivedBot(botId);
      notifyArchivedChatsChanged();
      navigation.setParams({ readOnly: "0" }); // of this chat, whatever has been opened since
    } catch (error) {
      showAlert(t("Could not restore bot"), errorText(error, t("Try again.")));
    }
    setIsRestoring(false);
  }

  return { isRestoring, restore };
}
