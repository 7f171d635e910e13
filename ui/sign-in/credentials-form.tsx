/*
 * One form serves three modes: signing in, signing up and asking for a new password. `planSignIn`
 * derives from the server's options and the form which fields are needed, and the rendering, the
 * check and the button's label follow that plan. What is typed lives in `signIn`; only the issue
 * found by the local check is kept here. Every way to submit goes through `submit`, so nothing is
 * sent before that check has passed.
 */
import { useRef, useState } from "react";
import { type TextInputInstance, View } from "react-native";
import type { AuthCapabilities } from "#contract/account/sign-in.ts";
import { useI18n } from "#i18n/t.ts";
import { textField } from "#platform/input/text-field.ts";
import { NativeActionButton } from "../controls/button.tsx";
import { FormError } from "../controls/form-error.tsx";
import { FormField } from "../forms/form-field.tsx";
import { createFormStyles } from "../forms/form-styles.ts";
import { PasswordField } from "../forms/password-field.tsx";
import { useThemedStyles } from "../theme/appearance.ts";
import {
  formIssue,
  type FormIssue,
  planSignIn,
  type SignInForm,
  submitLabel,
} from "./sign-in-form.ts";
import type { SignIn } from "./use-sign-in.ts";

interface CredentialsFormProps {
  signIn: SignIn;
  options: AuthCapabilities;
}

/** Signs in and up, and asks for a link to a new password. */
export function CredentialsForm({ signIn, options }: CredentialsFormProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createFormStyles);
  const email = useRef<TextInputInstance>(null);
  const password = useRef<TextInputInstance>(null);
  const inviteCode = useRef<TextInputInstance>(null);
  // The result of the last local check, shown at the field it names. The server's error is
  // separate: it comes from `signIn.error` and stands above the button.
  const [issue, setIssue] = useState<FormIssue>();
  const { form, isBusy } = signIn;
  const { mode } = form;
  // Computed anew on each render, so the fields follow at once when the mode or the form changes.
  const plan = planSignIn(options, form);
  // With keys of their own, people expect Return to send a form that is complete.
  const isCompleteWithEmail = !plan.hasPassword || (plan.usesCode && textField.hasKeyboard());
  // Gives a field its text only when the issue belongs to it: an issue with the field "email"
  // leaves the password field without an error.
  const issueOf = (field: FormIssue["field"]) => (issue?.field === field ? issue.text : undefined);

  // Any change removes the issue, even one at another field, until the next `submit` checks again.
  function edit(changed: Partial<SignInForm>) {
    setIssue(undefined);
    signIn.edit(changed);
  }

  // Checks the form as last rendered. A found issue is shown and its field gets the focus; without
  // one, `setIssue(undefined)` clears the old issue and the form is sent.
  function submit() {
    const found = formIssue(form, plan);
    setIssue(found);
    if (!found) void signIn.submit();
    else (found.field === "email" ? email : password).current?.focus();
  }

  // Return follows the fields that are shown: name, email, password, invite code. The email field
  // gets no `next` when the form is complete with it, and the password field gets one only when an
  // invite code is needed. `isNew` depends on the mode, as a password is chosen when signing up
  // and recalled when signing in.
  return (
    <View role="form" style={styles.group}>
      {mode === "up" ? (
        <FormField
          label={t("Name")}
          value={form.name}
          onChangeText={(name) => edit({ name })}
          autoComplete="name"
          textContentType="name"
          autoCapitalize="words"
          next={email}
        />
      ) : null}
      <FormField
        ref={email}
        label={t("Email")}
        error={issueOf("email")}
        value={form.email}
        onChangeText={(address) => edit({ email: address })}
        keyboardType="email-address"
        autoComplete="email"
        textContentType="emailAddress"
        autoCapitalize="none"
        autoCorrect={false}
        next={isCompleteWithEmail ? undefined : password}
        onSubmitEditing={submit}
      />
      {plan.hasPassword ? (
        <PasswordField
          ref={password}
          label={t("Password")}
          error={issueOf("password")}
          value={form.password}
          onChangeText={(typed) => edit({ password: typed })}
          isNew={mode === "up"}
          canShow
          next={plan.needsInvite ? inviteCode : undefined}
          onSubmitEditing={submit}
        />
      ) : null}
      {plan.needsInvite ? (
        <FormField
          ref={inviteCode}
          label={t("Invite code")}
          value={form.inviteCode}
          onChangeText={(code) => edit({ inviteCode: code })}
          autoCapitalize="characters"
          autoComplete="off"
          autoCorrect={false}
          onSubmitEditing={submit}
        />
      ) : null}
      <FormError text={signIn.error} />
      <NativeActionButton
        label={isBusy ? t("Working…") : submitLabel(mode, plan.usesCode, t)}
        disabled={isBusy}
        onPress={submit}
      />
    </View>
  );
}
