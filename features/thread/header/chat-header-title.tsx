/*
 * Draws the middle of a chat's header: a pressable capsule with a bot's avatar or a group's seats,
 * and the name. All it shows comes from one title object. That is the one published under the
 * route key or, as long as there is none, one put together from the route's parameters and the
 * inbox. A published title replaces the fallback as a whole, so its missing name isn't filled in
 * from the inbox; only the members are.
 */
import { Pressable, View } from "react-native";
import { useInboxBot, useInboxGroup } from "#client/stores/search-inbox.ts";
import { useI18n } from "#i18n/t.ts";
import { headingAround, headingButton } from "#platform/input/heading-button.ts";
import { pressShape } from "#platform/look/page-look.ts";
import { displayName } from "#shared/text/display-names.ts";
import { GlassSurface } from "#ui/controls/glass.tsx";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import type { ChatRouteParams } from "./chat-route-params.ts";
import { chatSettingsRoute } from "./chat-settings-route.ts";
import { type ChatTitle, useChatTitle } from "./chat-titles.ts";
import { GROUP_SEAT_SIZE } from "./group-seat-rules.ts";
import { createThreadHeaderStyles } from "./header-styles.ts";
import { GroupSeats } from "./later-group-seats.tsx";
import { ChatTitleLabel } from "./later-title-label.tsx";
import { ChatTitleAvatar } from "./title-avatar.tsx";

export interface ChatHeaderTitleProps {
  routeKey: string;
  params: ChatRouteParams;
}

/** Whose chat it is, and the way to its settings. */
export function ChatHeaderTitle({ routeKey, params }: ChatHeaderTitleProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createThreadHeaderStyles);
  const { bot, status, composing, name, members, settings } = useShownTitle(routeKey, params);
  // The route decides this, not the published title, so the kind of chat can't change while titles
  // come and go.
  const isGroup = Boolean(params.groupId);
  const label = displayName(name, isGroup ? t("Group") : t("Bot")) || t("Thread");
  const settingsLabel = isGroup ? t("Group settings") : t("Chat settings");
  return (
    <View {...headingAround(1, label)}>
      <Pressable
        {...headingButton}
        aria-label={settings ? `${label}, ${settingsLabel}` : label}
        disabled={!settings}
        onPress={() => settings && openInOwnSpace(settings)}
        style={[{ borderRadius: 999 }, pressShape]}
      >
        <GlassSurface style={styles.titleCapsule} fallbackStyle={styles.titleCapsuleFill}>
          {!isGroup && params.botId ? (
            <ChatTitleAvatar bot={bot} status={status} composing={composing} />
          ) : null}
          {members ? <GroupSeats members={members} size={GROUP_SEAT_SIZE} /> : null}
          <ChatTitleLabel label={label} placeholder={!name} style={styles.title} />
        </GlassSurface>
      </Pressable>
    </View>
  );
}

/** What the chat's screen says; until it is there, what route and inbox know. */
function useShownTitle(routeKey: string, params: ChatRouteParams): ChatTitle {
  const { botId = "", groupId = "", name, readOnly } = params;
  const published = useChatTitle(routeKey);
  // Hooks must run in the same order on each render, so both are called for either kind of chat,
  // with an empty string for the id that the route lacks.
  const bot = useInboxBot(botId);
  const group = useInboxGroup(groupId);
  const title = published ?? {
    bot,
    status: bot?.status,
    composing: false,
    name: name || bot?.name,
    members: undefined,
    settings: chatSettingsRoute({ botId, groupId, readOnly: readOnly === "1" }),
  };
  // A group's title published without members still shows those of the inbox. Without a group id
  // the members are dropped, so seats never stand beside a bot's avatar.
  return { ...title, members: groupId ? (title.members ?? group?.members) : undefined };
}
