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
import { useAction } from "#ui/hooks/use-action.ts";
import { NameField } from "../group/name-field.tsx";

const listSpaces = async () => (await rpc("spaces/list")).spaces;

export function NewSpace() {
  const { t } = useI18n();
  const { isBusy, error, run } = useAction();
  const [text, setText] = useState("");
  const [createSpace] = useState(() => createOnce(listSpaces));
  // The screen takes a moment to go, in which a second press would make a second space.
  const [isCreated, setCreated] = useState(false);
  const name = text.trim();
  const isCreating = isBusy || isCreated;

  async function createAndOpen(hasFocus: () => boolean) {
    const isSameSession = noteSession();
    const { made: space } = await createSpace({
      create: () => rpc("spaces/create", { name }, { timeoutMs: CREATION_TIMEOUT_MS }),
      isIt: (listed) => listed.name === name,
    });
    // Whoever has left may be in a chat of the old space by now.
    const isSelected = hasFocus() && isSameSession() && (await selectSpace(space.id));
    setCreated(true);
    notifyChatNews();
    if (!hasFocus()) return;
    if (!isSelected) {
      showAlert(t("Space created"), t("It could not be opened. Try again from the sidebar."));
    }
    router.dismissTo("/");
  }

  function create() {
    if (name === "" || isCreating) return;
    void run(createAndOpen, { fallback: t("Could not create space") });
  }

  return (
    <FormPage headerHeight={useHeaderHeightIfAny()}>
      <NameField
        placeholder={t("Customer support")}
        value={text}
        onChangeText={setText}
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
