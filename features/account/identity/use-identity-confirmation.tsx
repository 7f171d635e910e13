import { useEffect, useRef, useState } from "react";
import {
  confirmIdentity,
  fetchAccountSecurity,
  requestIdentityCode,
} from "#client/account/account.ts";
import { errorText } from "#client/errors/error-text.ts";
import { runWithIdentityConfirmation } from "#contract/account/security.ts";
import { useI18n } from "#i18n/t.ts";
import { askAlert } from "#platform/controls/alert.tsx";
import { TextFieldDialog } from "#ui/controls/text-field-dialog.tsx";
import { useOwnPasswordTraits } from "#ui/forms/use-own-password-traits.ts";
import { useFocusNote } from "#ui/hooks/use-focus-note.ts";
import { codeTraits } from "#ui/secrets/secret-fields.ts";
import { continueWithOwnSso } from "../sign-in-methods/own-sso.ts";
import {
  confirmIdentityOnDevice,
  type IdentityMethod,
  NEW_CODE,
  type ProofAnswer,
  type ProofKind,
} from "./confirm-identity.ts";

interface Question {
  kind: ProofKind;
  error: string | null;
  typed: string;
}

/**
 * For calls that the server refuses until the person has proved who they are. When they cancel,
 * the call fails with that refusal. Render `identityDialog` in the screen.
 */
export function useIdentityConfirmation() {
  const { t } = useI18n();
  const noteFocus = useFocusNote();
  const ownPasswordTraits = useOwnPasswordTraits();
  const [question, setQuestion] = useState<Question>();
  const waiting = useRef<(answer: ProofAnswer) => void>(undefined);
  useEffect(() => () => waiting.current?.(undefined), []);

  function answer(given: ProofAnswer) {
    waiting.current?.(given);
    setQuestion(undefined);
  }

  const ask = (kind: ProofKind, error: string | null) =>
    new Promise<ProofAnswer>((resolve) => {
      waiting.current?.(undefined);
      waiting.current = resolve;
      setQuestion({ kind, error, typed: "" });
    });

  async function choose(methods: IdentityMethod[]) {
    const labels = { sso: t("Sign in again"), email: t("Email me a code") };
    const buttons = [
      ...methods.map((method) => ({ text: labels[method] })),
      { text: t("Cancel"), style: "cancel" as const },
    ];
    return methods[await askAlert(t("Confirm it's you"), "", buttons, { cancelable: true })];
  }

  function withIdentityConfirmation<Result>(action: () => Promise<Result>): Promise<Result> {
    // Someone who has left the screen meanwhile is asked nothing.
    const hasFocus = noteFocus();
    return runWithIdentityConfirmation(action, () =>
      confirmIdentityOnDevice({
        fetchAccountSecurity,
        confirmIdentity,
        requestIdentityCode,
        reauthenticate: (provider) => continueWithOwnSso("reauthenticate", provider),
        choose: async (methods) => (hasFocus() ? choose(methods) : undefined),
        ask: async (kind, error) => (hasFocus() ? ask(kind, error) : undefined),
        errorText: (failure) => errorText(failure, t("Could not continue")),
      }),
    );
  }

  const isCode = question?.kind === "code";
  const identityDialog = question ? (
    <TextFieldDialog
      title={t("Confirm it's you")}
      label={isCode ? t("Code") : t("Password")}
      submitLabel={t("Continue")}
      value={question.typed}
      error={question.error}
      saving={false}
      input={isCode ? codeInput : { ...passwordInput, ...ownPasswordTraits }}
      extraAction={isCode ? { label: t("Email me a code"), onPress: () => answer(NEW_CODE) } : null}
      onChange={(typed) => setQuestion({ ...question, typed })}
      onSubmit={answer}
      onClose={() => answer(undefined)}
    />
  ) : null;

  return { withIdentityConfirmation, identityDialog };
}

const codeInput = { ...codeTraits, keyboardType: "number-pad" } as const;
const passwordInput = {
  secureTextEntry: true,
  autoCapitalize: "none",
  autoCorrect: false,
} as const;
