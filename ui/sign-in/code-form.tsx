/*
 * Shows the address that the code went to, a field for the code and the buttons to continue, to
 * get another code or to go back. The code, the error and the busy state live in `signIn`; the
 * component itself holds only the ref with which it steers the focus.
 */
import { useLayoutEffect, useRef } from "react";
import { Text, type TextInputInstance, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { textField } from "#platform/input/text-field.ts";
import { NativeActionButton } from "../controls/button.tsx";
import { CODE_LENGTH } from "../forms/code-digits.ts";
import { CodeField } from "../forms/code-field.tsx";
import { createFormStyles } from "../forms/form-styles.ts";
import { useThemedStyles } from "../theme/appearance.ts";
import type { SignIn } from "./use-sign-in.ts";

/** Asks for the code that was sent by e-mail. */
export function CodeForm({ signIn }: { signIn: SignIn }) {
  const { t } = useI18n();
  const styles = useThemedStyles(createFormStyles);
  const { form, isBusy, error } = signIn;
  const code = useRef<TextInputInstance>(null);

  // What is typed after a wrong code takes its place, from the moment that the error shows.
  useLayoutEffect(() => {
    // Runs on the first render and whenever `error` changes. Clearing the error must not move the
    // focus, so that case ends here.
    if (error === undefined) return;
    code.current?.focus();
    // The range from 0 to `CODE_LENGTH` spans the whole code, so the next digit typed replaces all
    // of it.
    textField.setCaret(code.current, 0, CODE_LENGTH);
  }, [error]);

  // Pressing the button can take the focus from the field, so it is given back once the request is
  // done.
  async function requestNewCode() {
    await signIn.requestNewCode();
    code.current?.focus();
  }

  // The field passes the typed code to `submitCode`, while the button passes none and stays
  // disabled until the code has `CODE_LENGTH` characters.
  return (
    <View role="form" style={styles.group}>
      <Text style={styles.note}>{form.email.trim()}</Text>
      <CodeField
        ref={code}
        code={form.code}
        error={error}
        onChange={(typed) => signIn.edit({ code: typed })}
        onSubmit={(typed) => void signIn.submitCode(typed)}
      />
      <NativeActionButton
        label={isBusy ? t("Working…") : t("Continue")}
        disabled={isBusy || form.code.length < CODE_LENGTH}
        onPress={() => signIn.submitCode()}
      />
      <NativeActionButton
        label={t("Request a new code")}
        prominence="quiet"
        disabled={isBusy}
        onPress={requestNewCode}
        style={styles.centred}
      />
      <NativeActionButton
        label={t("Back")}
        prominence="quiet"
        disabled={isBusy}
        onPress={() => signIn.openForm(form.mode)}
        style={styles.centred}
      />
    </View>
  );
}
