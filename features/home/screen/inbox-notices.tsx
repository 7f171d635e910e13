import { useMemo } from "react";
import { Pressable, Text } from "react-native";
import { signOut } from "#client/account/sign-out.ts";
import { useI18n } from "#i18n/t.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { hurryLoad } from "../inbox/ask-for-load.ts";
import { type InboxStore, useInboxValue } from "../inbox/inbox-store.ts";
import { ActivitySection } from "../rows/activity-section.tsx";
import { createHomeStyles } from "../styles.ts";
import { HomeErrorState } from "./home-error-state.tsx";
import { InboxIndicator } from "./inbox-indicator.tsx";

function retry(store: InboxStore) {
  hurryLoad(store);
  store.change({ retries: store.read().retries + 1 });
}

/** Why a bot wasn't made, say. It stands over the list, which may have been scrolled anywhere. */
export function InboxNotice({ store }: { store: InboxStore }) {
  const styles = useThemedStyles(createHomeStyles);
  const notice = useInboxValue(store, (state) => state.notice);
  if (!notice) return null;
  return (
    <Text accessibilityLiveRegion="polite" style={styles.error}>
      {notice}
    </Text>
  );
}

interface InboxNoticesProps {
  store: InboxStore;
  isErrorOnly: boolean;
  chooseInboxSpace: (spaceId: string) => void;
}

/** Above the chats: what went wrong, and what the bots are doing. */
export function InboxNotices({ store, isErrorOnly, chooseInboxSpace }: InboxNoticesProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createHomeStyles);
  const hasNotice = useInboxValue(store, (state) => Boolean(state.notice));
  const failure = useInboxValue(store, (state) => state.failure);
  const recoveryId = useInboxValue(store, (state) => state.spaceRecoveryId);
  const spaceBusy = useInboxValue(store, (state) => state.spaceBusy);
  const text = hasNotice || isErrorOnly ? undefined : failure?.message;
  // After a lost network or a fault of the server the poll goes on by itself.
  const isRefused = !isErrorOnly && (failure?.kind === "other" || failure?.kind === "session");
  return (
    <>
      {text ? (
        <Text accessibilityLiveRegion="polite" style={styles.error}>
          {text}
        </Text>
      ) : null}
      {isRefused ? (
        <Pressable
          accessibilityRole="button"
          onPress={() => retry(store)}
          style={styles.recoveryAction}
        >
          <Text style={styles.spaceTitle}>{t("Try again")}</Text>
        </Pressable>
      ) : null}
      {recoveryId === null ? null : (
        <Pressable
          accessibilityRole="button"
          disabled={spaceBusy}
          onPress={() => chooseInboxSpace(recoveryId)}
          style={styles.recoveryAction}
        >
          <Text style={styles.spaceTitle}>{t("Try again.")}</Text>
        </Pressable>
      )}
      <CurrentActivity store={store} />
    </>
  );
}

function CurrentActivity({ store }: { store: InboxStore }) {
  const isOn = useInboxValue(store, (state) => state.activityMode);
  const activity = useInboxValue(store, (state) => state.activity);
  const own = useInboxValue(store, (state) => state.bots);
  const spaces = useInboxValue(store, (state) => state.spaces);
  // The runs of another space can be here before its chats are.
  const bots = useMemo(() => [...spaces.flatMap((space) => space.bots), ...own], [own, spaces]);
  const hasRuns = activity.active.length > 0 || activity.recent.length > 0;
  return isOn && hasRuns ? <ActivitySection activity={activity} bots={bots} /> : null;
}

/** In place of the chats. */
export function EmptyInbox({ store }: { store: InboxStore }) {
  const { t } = useI18n();
  const styles = useThemedStyles(createHomeStyles);
  const failure = useInboxValue(store, (state) => state.failure);
  const isLoading = useInboxValue(store, (state) => state.isLoading && !state.isRefreshing);
  const isKnown = useInboxValue(store, ({ me }) => me !== null);
  if (failure) {
    return (
      <HomeErrorState
        {...failure}
        loading={isLoading}
        onRetry={() => retry(store)}
        // The home screen itself leads to the sign-in as soon as nobody is signed in.
        onSignIn={() => void signOut().catch(() => {})}
      />
    );
  }
  if (!isKnown) return <InboxIndicator />;
  return <Text style={styles.empty}>{t("Tap + to create a bot")}</Text>;
}
