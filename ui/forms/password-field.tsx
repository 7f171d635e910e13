import { useState } from "react";
import { useI18n } from "#i18n/t.ts";
import { MAX_PASSWORD_LENGTH, PASSWORD_RULES } from "#shared/account/account-rules.ts";
import { NativeActionButton } from "../controls/button.tsx";
import { FormField, type FormFieldProps } from "./form-field.tsx";
import { useOwnPasswordTraits } from "./use-own-password-traits.ts";

const newPasswordTraits = {
  textContentType: "newPassword",
  autoComplete: "new-password",
  passwordRules: PASSWORD_RULES,
} as const;

interface PasswordFieldProps extends FormFieldProps {
  /** Password managers suggest a new password, or fill in the one they know. */
  isNew: boolean;
  /** With a button that shows what was typed. */
  canShow?: boolean;
}

export function PasswordField({ isNew, canShow = false, ...field }: PasswordFieldProps) {
  const { t } = useI18n();
  const [isShown, setShown] = useState(false);
  const ownPasswordTraits = useOwnPasswordTraits();
  return (
    <FormField
      secureTextEntry={!isShown}
      autoCapitalize="none"
      autoCorrect={false}
      spellCheck={false}
      {...(isNew ? newPasswordTraits : ownPasswordTraits)}
      maxLength={MAX_PASSWORD_LENGTH}
      {...field}
    >
      {canShow ? (
        <NativeActionButton
          prominence="quiet"
          accessibilityLabel={isShown ? t("Hide password") : t("Show password")}
          icon={{ android: isShown ? "eye-off-outline" : "eye-outline", size: 20 }}
          onPress={() => setShown(!isShown)}
          style={{ minWidth: 48, alignSelf: "stretch" }}
        />
      ) : null}
    </FormField>
  );
}
