/*
 * Asks for a name, creates a space with it, selects that space and goes back to the root screen.
 * Creation runs inside the saved form's `save`, which supplies the busy state, the error and the
 * focus check. Someone who leaves while it runs is not pulled back: the form is then just cleared.
 */
import { router } from "expo-router";
import { useState } from "react";
import { rpc } from "#client/api/rpc.ts";
import { CREATION_TIMEOUT_MS, createOnce } from "#client/chats/create-once.ts";
import { noteSession } from "#client/session/note-session.ts";
import { selectSpace } from "#client/session/space.ts";
import { notifyChatNews } from "#client/stores/chat-news.ts";
import { SPACE_NAME_MAX_LENGTH } from "#contract/text-limits.ts";
import { useI18n } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { useHeaderHeightIfAny } from "#ui/controls/use-header-inset.ts";
import { FormPage } from "#ui/forms/form-page.tsx";
import { useSavedForm } from "#ui/saving/use-saved-form.ts";
import { NameField } from "../group/name-field.tsx";

/**
 * Made once for the module, so that all renders share it. The spaces listed here are what `isIt`
 * is asked about below, by name.
 */
const createSpace = createOnce(async () => (await rpc("spaces/list")).spaces);

export function NewSpace() {
  const { t } = useI18n();
  const { fields, change, isBusy, error, save } = useSavedForm(
    "new space",
    { text: "" },
    { makesNew: true },
  );
  // The screen takes a moment to go, in which a second press would make a second space.
  const [isCreated, setCreated] = useState(false);
  const name = fields.text.trim();
  const isCreating = isBusy || isCreated;

  async function createAndOpen(hasFocus: () => boolean) {
    // Noted before the first wait, so that the later check refers to the session in which the
    // creation began.
    const isSameSession = noteSession();
    const { made: space } = await createSpace({
      create: (options) =>
        rpc("spaces/create", { name }, { ...options, timeoutMs: CREATION_TIMEOUT_MS }),
      isIt: (listed) => listed.name === name,
    });
    // Whoever has left may be in a chat of the old space by now.
    const isSelected = hasFocus() && isSameSession() && (await selectSpace(space.id));
    // Told even if the person has left or the selection failed, since the space exists either way.
    notifyChatNews();
    // Asked a second time because selecting the space was a wait too, in which the person may have
    // left.
    if (!hasFocus()) {
      change({ text: "" });
      return;
    }
    // Set only on the way out of the screen. After the return above it stays false, which leaves
    // the form usable on a later visit.
    setCreated(true);
    // A failed selection is no failed creation, so it gets an alert instead of the form's error,
    // and the screen is left all the same.
    if (!isSelected) {
      showAlert(t("Space created"), t("It could not be opened. Try again from the sidebar."));
    }
    router.dismissTo("/");
  }

  // The keyboard's submit key calls this without passing the button's `disabled`, hence the same
  // conditions here.
  function create() {
    if (name === "" || isCreating) return;
    void save(createAndOpen, { fallback: t("Could not create space") });
  }

  return (
    <FormPage headerHeight={useHeaderHeightIfAny()}>
      <NameField
        placeholder={t("Customer support")}
        value={fields.text}
        onChangeText={(text) => change({ text })}
        onSubmitEditing={create}
        editable={!isCreating}
        maxLength={SPACE_NAME_MAX_LENGTH}
        autoFocus
        error={error}
      />
      <NativeActionButton
        label={isCreating ? t("Creating…") : t("Create space")}
        disabled={name === "" || isCreating}
        onPress={create}
      />
    </FormPage>
  );
}
