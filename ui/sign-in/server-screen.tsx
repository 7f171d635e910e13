/*
 * Shows a form for the address of the server, with Cancel and Save in the header. The state and
 * the work lie in useServerChoice: the screen hands it a way to leave and binds what it returns to
 * the field and the buttons. While a choice is being checked, the field and the reset button are
 * disabled.
 */
import { Stack, useRouter } from "expo-router";
import { View } from "react-native";
import { defaultApiBase } from "#client/session/address.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "../controls/button.tsx";
import { useHeaderHeightIfAny } from "../controls/use-header-inset.ts";
import { FormField } from "../forms/form-field.tsx";
import { FormPage } from "../forms/form-page.tsx";
import { createFormStyles } from "../forms/form-styles.ts";
import { cancelHeaderOptions, trailingHeaderOptions } from "../frame/header-buttons.tsx";
import { signUpRoute } from "../frame/sign-in-routes.ts";
import { useThemedStyles } from "../theme/appearance.ts";
import { useServerChoice } from "./use-server-choice.ts";

/** Which server the app talks to. */
export function ServerScreen() {
  const { t } = useI18n();
  const styles = useThemedStyles(createFormStyles);
  const router = useRouter();
  // A screen that was opened directly has nothing to go back to, so it leads to the sign-up route
  // instead. It uses replace there, which keeps this screen out of the history.
  const choice = useServerChoice(() => {
    if (router.canGoBack()) router.back();
    else router.replace(signUpRoute);
  });
  // The header button and the keyboard's submit key both call save, so a rule about saving belongs
  // in the hook and not in one of the controls.
  const { isBusy, save } = choice;
  return (
    <FormPage headerHeight={useHeaderHeightIfAny()}>
      <Stack.Screen
        options={{
          title: t("Server"),
          ...cancelHeaderOptions(t("Cancel"), choice.close),
          ...trailingHeaderOptions(isBusy ? t("Checking…") : t("Save"), () => void save(), isBusy),
        }}
      />
      <View role="form" style={styles.group}>
        <FormField
          label={t("Server")}
          placeholder={defaultApiBase()}
          error={choice.error}
          value={choice.address}
          onChangeText={choice.edit}
          onSubmitEditing={save}
          editable={!isBusy}
          returnKeyType="go"
          inputMode="url"
          textContentType="URL"
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="off"
        />
        {choice.canReset ? (
          <NativeActionButton
            label={t("Use default server")}
            prominence="plain"
            disabled={isBusy}
            onPress={choice.reset}
            style={styles.centred}
          />
        ) : null}
      </View>
    </FormPage>
  );
}
