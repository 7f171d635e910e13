import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsStatus } from "#ui/settings/settings-status.tsx";
import { ConversationsGroup, RequestsGroup } from "./conversation-groups.tsx";
import { LinkedAccountsGroup, LinkingGroup, SlackGroup } from "./link-groups.tsx";
import { useMessaging } from "./use-messaging.ts";

/** The ways in which the selected space's bots can be reached from outside chat apps. */
export function MessagingSettings() {
  const messaging = useMessaging();
  const { records, action } = messaging;
  const shown = records.data && { ...records.data, messaging };
  return (
    <SettingsPage>
      <SettingsStatus load={records} action={action} />
      {shown ? (
        <>
          <RequestsGroup {...shown} />
          <SlackGroup {...shown} />
          <LinkedAccountsGroup {...shown} />
          <LinkingGroup {...shown} />
          <ConversationsGroup {...shown} />
        </>
      ) : null}
    </SettingsPage>
  );
}
