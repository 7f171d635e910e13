import { useRouter } from "expo-router";
import { rpc } from "#client/api/rpc.ts";
import type {
  MessagingAgentConnection,
  MessagingChannelMembership,
  MessagingStatus,
} from "#contract/bots/messaging.ts";
import { useI18n } from "#i18n/t.ts";
import { messagingProviderName } from "#shared/roster/messaging-providers.ts";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { ButtonRow, type RowButton } from "./button-row.tsx";
import type { MessagingGroupProps } from "./use-messaging.ts";

const leave = (membershipId: string) => rpc("messaging/channels/leave", { membershipId });
const revoke = (connectionId: string) => rpc("messaging/connections/revoke", { connectionId });

const peerName = ({ peerOwnerLabel, peerBotName }: MessagingAgentConnection) =>
  `${peerOwnerLabel}'s ${peerBotName}`;

/** With several linked accounts it also says whose bot is in the channel. */
function channelDetail(channel: MessagingChannelMembership, { identities }: MessagingStatus) {
  const own = identities.find(({ id }) => id === channel.identityId);
  const provider = messagingProviderName(channel.provider);
  return own && identities.length > 1 ? `${provider}, ${own.botName}` : provider;
}

/** Invitations to channels, and other people's bots that ask to connect. */
export function RequestsGroup({ status, channels, connections, messaging }: MessagingGroupProps) {
  const { t } = useI18n();
  const { act, action } = messaging;
  const answers = (respond: (accept: boolean) => Promise<unknown>): RowButton[] => [
    { label: t("Approve"), prominence: "primary", onPress: () => act(() => respond(true)) },
    { label: t("Decline"), onPress: () => act(() => respond(false)) },
  ];
  return (
    <SettingsGroup label={t("Requests")}>
      {channels
        .filter((channel) => channel.status === "invited")
        .map((channel) => (
          <ButtonRow
            key={channel.id}
            title={channel.name || t("Group")}
            detail={channelDetail(channel, status)}
            action={action}
            buttons={answers((accept) =>
              rpc("messaging/channels/respond", { membershipId: channel.id, accept }),
            )}
          />
        ))}
      {connections
        .filter((connection) => connection.status === "pending" && connection.incoming)
        .map((connection) => (
          <ButtonRow
            key={connection.id}
            title={peerName(connection)}
            action={action}
            buttons={answers((accept) =>
              rpc("messaging/connections/respond", { connectionId: connection.id, accept }),
            )}
          />
        ))}
    </SettingsGroup>
  );
}

export function ConversationsGroup(props: MessagingGroupProps) {
  const { status, channels, connections, outside } = props;
  const { act, action } = props.messaging;
  const { t } = useI18n();
  const router = useRouter();

  function connectionRow(connection: MessagingAgentConnection) {
    const { id, incoming } = connection;
    if (connection.status === "pending" && !incoming) {
      return <SettingsRow key={id} title={peerName(connection)} value={t("Pending")} />;
    }
    return connection.status === "approved" ? (
      <ButtonRow
        key={id}
        title={peerName(connection)}
        action={action}
        buttons={[{ label: t("Revoke"), onPress: () => act(() => revoke(id)) }]}
      />
    ) : null;
  }

  return (
    <SettingsGroup label={t("Conversations")}>
      {channels
        .filter((channel) => channel.status === "approved")
        .map((channel) => (
          <ButtonRow
            key={channel.id}
            title={channel.name || t("Group")}
            detail={channelDetail(channel, status)}
            action={action}
            buttons={[{ label: t("Leave"), onPress: () => act(() => leave(channel.id)) }]}
          />
        ))}
      {connections.map(connectionRow)}
      {outside.map(({ id, displayName, provider }) => (
        <SettingsRow
          key={id}
          title={displayName || t("External conversation")}
          detail={messagingProviderName(provider)}
          chevron
          onPress={() =>
            router.navigate({ pathname: "/team-conversation", params: { conversationId: id } })
          }
        />
      ))}
    </SettingsGroup>
  );
}
