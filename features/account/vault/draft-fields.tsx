import { useRef } from "react";
import { StyleSheet, type TextInputInstance, View } from "react-native";
import { commandVariableName } from "#contract/tools/command-variables.ts";
import { useI18n } from "#i18n/t.ts";
import type { MenuChoice } from "#ui/controls/menu.tsx";
import { FormField } from "#ui/forms/form-field.tsx";
import { ChoiceRow } from "#ui/settings/menu-rows.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import {
  type CredentialDraft,
  type CredentialKind,
  credentialNameProblem,
} from "./credential-kinds.ts";

/** For a field that keyboards and autofill have to leave alone. */
export const verbatim = {
  autoCapitalize: "none",
  autoCorrect: false,
  spellCheck: false,
  autoComplete: "off",
} as const;

interface DraftFieldsProps {
  draft: CredentialDraft;
  editable: boolean;
  onChange: (changed: Partial<CredentialDraft>) => void;
  /** Return was pressed in the last of these fields. */
  onDone: () => void;
}

/** The name, the kind and the destination of a new credential. */
export function DraftFields({ draft, editable, onChange, onDone }: DraftFieldsProps) {
  const { t } = useI18n();
  const { secondary } = useMobileTokens();
  const site = useRef<TextInputInstance>(null);
  const detail = useRef<TextInputInstance>(null);
  const { type } = draft;
  const field = { ...verbatim, isOnCard: true, editable, returnKeyType: "next" } as const;

  const kinds: MenuChoice<CredentialKind>[] = [
    { key: "bearer", label: t("Bearer token") },
    { key: "header", label: t("Custom header") },
    { key: "basic", label: t("Basic auth") },
    { key: "login", label: t("Website login") },
    { key: "command", label: t("Command variable") },
  ];
  const problem = credentialNameProblem(draft);
  const problemTexts = {
    invalid: t("Use lowercase letters, numbers, - and _, starting with a letter."),
    reserved: t("{variable} is reserved. Choose another name.", {
      variable: `$${commandVariableName(draft.name.trim())}`,
    }),
  };

  return (
    <>
      <FormField
        {...field}
        label={t("Name")}
        value={draft.name}
        error={problem && problemTexts[problem]}
        onChangeText={(name) => onChange({ name: name.toLowerCase() })}
        onSubmitEditing={() => (site.current ? site.current.focus() : onDone())}
      />
      <View style={[styles.picker, { backgroundColor: secondary }]}>
        <ChoiceRow
          label={t("Type")}
          choices={kinds}
          value={type}
          disabled={!editable}
          onChange={(chosen) => onChange({ type: chosen })}
        />
      </View>
      {type === "command" ? null : (
        <FormField
          {...field}
          ref={site}
          label={t("Site")}
          placeholder={`${t("Site")}: https://api.example.com`}
          keyboardType="url"
          value={draft.origin}
          onChangeText={(origin) => onChange({ origin })}
          onSubmitEditing={() => (detail.current ? detail.current.focus() : onDone())}
        />
      )}
      {type === "header" ? (
        <FormField
          {...field}
          ref={detail}
          label={t("Header name")}
          value={draft.headerName}
          onChangeText={(headerName) => onChange({ headerName })}
          onSubmitEditing={onDone}
        />
      ) : null}
      {type === "basic" ? (
        <FormField
          {...field}
          ref={detail}
          label={t("Username")}
          value={draft.basicUsername}
          onChangeText={(basicUsername) => onChange({ basicUsername })}
          onSubmitEditing={onDone}
        />
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({ picker: { borderRadius: 12, overflow: "hidden" } });
