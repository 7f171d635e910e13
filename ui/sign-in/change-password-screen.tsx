/*
 * Shows the form for a new password: the current one, the new one and its repetition.
 * `usePasswordChange` holds the fields, the error and the busy state, and each field writes back
 * only its own part through `edit`. While a change is running the fields are locked, and the
 * button needs `isReady` as well.
 */
import { useRouter } from "expo-router";
import { useRef } from "react";
import { type TextInputInstance, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "../controls/button.tsx";
import { FormError } from "../controls/form-error.tsx";
import { useHeaderHeightIfAny } from "../controls/use-header-inset.ts";
import { FormPage } from "../forms/form-page.tsx";
import { createFormStyles } from "../forms/form-styles.ts";
import { PasswordField } from "../forms/password-field.tsx";
import { useThemedStyles } from "../theme/appearance.ts";
import { usePasswordChange } from "./use-password-change.ts";

export function ChangePassword() {
  const { t } = useI18n();
  const styles = useThemedStyles(createFormStyles);
  const router = useRouter();
  // The refs chain the keyboard: the current password leads to `next`, and that to `confirmation`,
  // which has no successor and shows "done" instead.
  const next = useRef<TextInputInstance>(null);
  const confirmation = useRef<TextInputInstance>(null);
  // Leaves the screen. When it is the first in the history, as after opening its address directly,
  // there is nothing to go back to, so the account page takes its place.
  const change = usePasswordChange(() => {
    if (router.canGoBack()) router.back();
    else router.replace("/account");
  });
  const { fields, edit, isBusy } = change;
  return (
    <FormPage headerHeight={useHeaderHeightIfAny()}>
      <View role="form" style={styles.group}>
        <PasswordField
          label={t("Current password")}
          isNew={false}
          value={fields.current}
          onChangeText={(current) => edit({ current })}
          editable={!isBusy}
          next={next}
        />
        <PasswordField
          ref={next}
          label={t("New password")}
          isNew
          value={fields.next}
          onChangeText={(typed) => edit({ next: typed })}
          editable={!isBusy}
          next={confirmation}
        />
        <PasswordField
          ref={confirmation}
          label={t("Confirm password")}
          isNew
          value={fields.confirmation}
          onChangeText={(typed) => edit({ confirmation: typed })}
          editable={!isBusy}
          returnKeyType="done"
          blurOnSubmit
        />
        <FormError text={change.error} />
        <NativeActionButton
          label={t("Change password")}
          disabled={!change.isReady}
          busy={isBusy}
          onPress={change.save}
        />
      </View>
    </FormPage>
  );
}
