import { Stack } from "expo-router";
import { StyleSheet, View } from "react-native";
import { rpc } from "#client/api/rpc.ts";
import type { Bot } from "#contract/bots/bot.ts";
import type { ExternalConversation } from "#contract/bots/external-conversations.ts";
import { TEAM_CHAT_RULES_MAX_LENGTH } from "#contract/text-limits.ts";
import { useI18n } from "#i18n/t.ts";
import { ambientValue } from "#shared/account/team-conversation.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { NativeSegmentedControl } from "#ui/controls/segmented.tsx";
import { FormTextArea } from "#ui/forms/form-text-area.tsx";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { SettingsFooter, SettingsLabel, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsError, SettingsStatus } from "#ui/settings/settings-status.tsx";
import { AutomatedSenders } from "./automated-senders.tsx";
import { usePolicyForm } from "./use-policy-form.ts";

interface Room {
  conversation: ExternalConversation;
  bot: Bot;
}

/** How a bot behaves in one channel or group chat of an outside app. */
export function TeamConversationSettings() {
  const { t } = useI18n();
  const id = String(useRouteParams()["conversationId"] ?? "");
  const room = useLoad((signal) => loadRoom(id, signal), { key: id, when: "once" });
  if (room.data === null) return <NotFoundScreen />;
  const title = room.data?.conversation.displayName || t("External conversation");
  return (
    <SettingsPage>
      <Stack.Screen options={{ title: room.data === undefined ? "" : title }} />
      <SettingsStatus load={room} />
      {room.data ? <RoomForm {...room.data} /> : null}
    </SettingsPage>
  );
}

async function loadRoom(id: string, signal: AbortSignal): Promise<Room | null> {
  const [{ current }, bots] = await Promise.all([
    rpc("spaces/list", undefined, { signal }),
    rpc("bots/list", undefined, { signal }),
  ]);
  const conversation = current.externalConversations.find((each) => each.id === id);
  const bot = bots.find((each) => each.id === conversation?.botId);
  return conversation && bot ? { conversation, bot } : null;
}

function RoomForm({ conversation, bot }: Room) {
  const { t } = useI18n();
  const form = usePolicyForm(conversation);
  const { listening, guidance, saving } = form;
  const botDefault = t("{bot} default", { bot: bot.name });
  const listens = ambientValue(listening) ?? bot.teamChatAmbientEnabled;

  return (
    <>
      <SettingsSection label={t("Listening")}>
        <NativeSegmentedControl
          accessibilityLabel={t("Listening")}
          options={[
            { value: "inherit", label: botDefault },
            { value: "listen", label: t("Listen") },
            { value: "mentions", label: t("Mentions only") },
          ]}
          value={listening}
          disabled={saving.isBusy}
          onChange={form.setListening}
        />
        {listens ? null : (
          <SettingsFooter>
            {t("{bot} will still respond to direct mentions.", { bot: bot.name })}
          </SettingsFooter>
        )}
      </SettingsSection>

      <SettingsSection>
        <View style={styles.labelLine}>
          <SettingsLabel>{t("Room guidance")}</SettingsLabel>
          {guidance === null ? (
            <SettingsFooter>{botDefault}</SettingsFooter>
          ) : (
            <NativeActionButton
              label={t("Use default guidance")}
              prominence="plain"
              size="compact"
              onPress={() => form.setGuidance(null)}
              style={styles.reset}
            />
          )}
        </View>
        <FormTextArea
          label={t("Room guidance")}
          placeholder={t("Engage when... Ignore...")}
          maxLength={TEAM_CHAT_RULES_MAX_LENGTH}
          value={guidance ?? bot.teamChatRules}
          onChangeText={form.setGuidance}
          editable={!saving.isBusy}
        />
      </SettingsSection>

      <AutomatedSenders form={form} />

      <SettingsSection>
        <SettingsError text={saving.error} />
        <NativeActionButton
          label={saving.isBusy ? t("Saving…") : t("Save")}
          disabled={saving.isBusy}
          onPress={() => void form.save()}
        />
      </SettingsSection>
    </>
  );
}

const styles = StyleSheet.create({
  // As tall with the hint as with the button, so that the field stays put at the first key.
  labelLine: {
    minHeight: 30,
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    justifyContent: "space-between",
  },
  reset: { alignSelf: "center", marginHorizontal: 10 },
});
