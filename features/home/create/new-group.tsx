/*
 * Creates a group in two steps on one screen: choosing its members, then naming it. Both steps
 * share one saved form, whose `step` field decides what is rendered, so going back keeps the
 * picked bots and the typed name. The candidate bots have to be loaded first; until then just the
 * header and the state of the load are shown. On creation the ids and the name go to the server,
 * and the answer is used to open the new chat in place of this screen.
 */
import { Stack, useIsFocused } from "expo-router";
import { KeyboardAvoidingView, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { createGroup } from "#client/chats/chat-operations.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { defaultGroupName } from "#contract/bots/groups.ts";
import { GROUP_NAME_MAX_LENGTH } from "#contract/text-limits.ts";
import { useI18n } from "#i18n/t.ts";
import { useBackAction } from "#platform/input/use-back-action.ts";
import { headerEdge } from "#platform/look/header-edge.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { FormError } from "#ui/controls/form-error.tsx";
import { useHeaderHeightIfAny } from "#ui/controls/use-header-inset.ts";
import { FormField } from "#ui/forms/form-field.tsx";
import { FormPage } from "#ui/forms/form-page.tsx";
import { formHeaderOptions } from "#ui/frame/header-buttons.tsx";
import { leaveScreen } from "#ui/frame/leave-screen.ts";
import { openChat } from "#ui/frame/open-chat.ts";
import { READABLE_COLUMN_WIDTH, useSideInsets } from "#ui/frame/side-insets.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { useSavedForm } from "#ui/saving/use-saved-form.ts";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsStatus } from "#ui/settings/settings-status.tsx";
import { fontWeight } from "#ui/theme/tokens.ts";
import { botsWithIds, isGroupSize, loadCandidateBots } from "../group/candidate-bots.ts";
import { GroupAvatar } from "../rows/group-avatar.tsx";
import { BotChipPicker } from "./bot-chip-picker.tsx";

/**
 * Only ids are kept for the members; the bots themselves are looked up in the loaded list on each
 * render.
 */
interface Form {
  step: "bots" | "name";
  botIds: string[];
  text: string;
}

const EMPTY_FORM: Form = { step: "bots", botIds: [], text: "" };

/** In two steps: the bots, then the name. */
export function NewGroup() {
  const { t } = useI18n();
  const headerHeight = useHeaderHeightIfAny();
  const { bottom } = useSafeAreaInsets();
  const sides = useSideInsets();
  const load = useLoad(loadCandidateBots, { when: "once" });
  const bots = load.data ?? [];
  // The key names the selected space, because the picked ids belong to bots of that space.
  const { fields, change, isBusy, error, save } = useSavedForm(
    `new group in ${selectedSpaceId()}`,
    EMPTY_FORM,
    { makesNew: true },
  );
  const { step, botIds, text } = fields;
  // Follows the order of `botIds`, so the default name and the first three faces of the avatar
  // agree. It is empty until the bots are loaded.
  const picked = botsWithIds(bots, botIds);
  const typedName = text.trim();

  // Refused while a save runs, so that the members cannot be altered under a group that is just
  // being created.
  function backToBots() {
    if (!isBusy) change({ step: "bots" });
  }
  // Takes over the back action in the name step alone; otherwise `undefined` leaves it as it is.
  // `useIsFocused()` must stay the left operand: behind the `&&` the hook would be skipped in the
  // first step, and hooks have to run on every render.
  useBackAction(useIsFocused() && step === "name" ? backToBots : undefined);

  const create = () =>
    void save(
      async (hasFocus) => {
        // A name of spaces only counts as none: "  " trims to "" and gives the default made of the
        // bots' names, while " Team " gives "Team".
        const name = typedName || defaultGroupName(picked.map((bot) => bot.name));
        const group = await createGroup({ name, botIds });
        // Name and space are taken from the created group and not from the form or the current
        // selection.
        const chat = { groupId: group.id, name: group.name, spaceId: group.spaceId };
        // Asked after the wait, in which the person may have left. With focus, the chat replaces
        // this screen, so that going back does not lead to a finished form. Without it nothing is
        // opened, and the form is emptied so that it does not offer the same group again.
        if (hasFocus()) openChat(chat, { replace: true });
        else change(EMPTY_FORM);
      },
      { fallback: t("Could not create group") },
    );

  // Has to stay below all the hooks, as an early return above one would change which hooks a
  // render calls. The header gets no `onNext` here, since there is nothing to pick yet.
  if (!load.data) {
    return (
      <SettingsPage>
        <StepHeader />
        <SettingsStatus load={load} />
      </SettingsPage>
    );
  }
  // Next is enabled only while the number of picked ids is within the limits of a group. The
  // header's height is passed as the keyboard offset because the avoiding view begins below it.
  if (step === "bots") {
    return (
      <KeyboardAvoidingView
        behavior="padding"
        keyboardVerticalOffset={headerHeight}
        style={styles.fill}
      >
        <StepHeader onNext={() => change({ step: "name" })} canGoOn={isGroupSize(botIds)} />
        <View style={[styles.picker, sides, { paddingBottom: bottom }]}>
          <BotChipPicker
            bots={bots}
            selected={botIds}
            onChange={(selected) => change({ botIds: selected })}
          />
        </View>
      </KeyboardAvoidingView>
    );
  }
  // The name is optional. While it is blank the button reads "Skip" and is secondary, but it runs
  // the same `create`, as does the keyboard's done key.
  return (
    <FormPage headerHeight={headerHeight}>
      <StepHeader onBack={backToBots} />
      <View style={styles.avatar}>
        <GroupAvatar
          size={120}
          members={picked
            .slice(0, 3)
            .map(({ id, name, color, avatarSet }) => ({ botId: id, name, color, avatarSet }))}
        />
      </View>
      <FormField
        label={t("Group name")}
        placeholder={t("Ex: Project Falcon")}
        value={text}
        onChangeText={(name) => change({ text: name })}
        onSubmitEditing={create}
        editable={!isBusy}
        maxLength={GROUP_NAME_MAX_LENGTH}
        autoFocus
        autoCapitalize="words"
        autoComplete="off"
        autoCorrect={false}
        returnKeyType="done"
        style={styles.name}
      />
      <NativeActionButton
        label={isBusy ? t("Creating…") : typedName ? t("Create") : t("Skip")}
        prominence={typedName ? "primary" : "secondary"}
        fill
        disabled={isBusy}
        onPress={create}
      />
      <FormError text={error} />
    </FormPage>
  );
}

/**
 * The bots step passes `onNext` and `canGoOn`, the name step `onBack`, and the loading state none
 * of them. A missing `canGoOn` disables Next.
 */
interface StepHeaderProps {
  onBack?: () => void;
  onNext?: () => void;
  canGoOn?: boolean;
}

/**
 * Sets the options of the surrounding screen from within its content, so each step can bring its
 * own buttons. Without `onNext` the spread adds nothing, as spreading `undefined` is allowed.
 */
function StepHeader({ onBack, onNext, canGoOn }: StepHeaderProps) {
  const { t } = useI18n();
  return (
    <Stack.Screen
      options={{
        ...formHeaderOptions({ onClose: leaveScreen, onBack }),
        ...(onNext && {
          headerRight: () => (
            <NativeActionButton
              label={t("Next")}
              size="compact"
              disabled={!canGoOn}
              onPress={onNext}
              style={styles.next}
            />
          ),
        }),
      }}
    />
  );
}

/**
 * The radius of `next`, 16, is half its minimum height of 32, which makes its ends half circles at
 * that height.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  picker: {
    flex: 1,
    width: "100%",
    maxWidth: READABLE_COLUMN_WIDTH,
    alignSelf: "center",
    paddingTop: 24,
  },
  next: {
    alignSelf: "center",
    minHeight: 32,
    marginStart: 20,
    marginEnd: headerEdge,
    paddingHorizontal: 14,
    borderRadius: 16,
  },
  avatar: { alignSelf: "center" },
  name: {
    minHeight: 56,
    marginVertical: -2, // over the field's border
    fontSize: 22,
    fontWeight: fontWeight.semibold,
    textAlign: "center",
  },
});
