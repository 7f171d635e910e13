import { startTransition, useState } from "react";
import { StyleSheet, View } from "react-native";
import { CAPABILITY_SOURCE_MAX_LENGTH } from "#contract/text-limits.ts";
import { useI18n } from "#i18n/t.ts";
import { gitImportParams, type PluginParams } from "#shared/integrations/plugin-params.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { FormField, type FormFieldProps } from "#ui/forms/form-field.tsx";
import { SearchField } from "#ui/forms/search-field.tsx";

/** For text that is no prose: addresses, tokens and code. */
export const asTyped = { autoCapitalize: "none", autoCorrect: false, spellCheck: false } as const;

interface CatalogueSearchProps {
  label: string;
  initialText?: string;
  onSearch: (text: string) => void;
}

/** It holds its own text and reports it as a transition, so that no key waits for the results. */
export function CatalogueSearch({ label, initialText = "", onSearch }: CatalogueSearchProps) {
  const [text, setText] = useState(initialText);
  function type(typed: string) {
    setText(typed);
    startTransition(() => onSearch(typed));
  }
  return <SearchField label={label} query={text} onChange={type} />;
}

export const AddressField = (field: FormFieldProps) => (
  <FormField {...asTyped} inputMode="url" maxLength={CAPABILITY_SOURCE_MAX_LENGTH} {...field} />
);

const REPOSITORY_EXAMPLE = "https://github.com/owner/plugin";

interface GitImportFormProps {
  address: string;
  onChange: (address: string) => void;
  onPreview: (params: PluginParams) => void;
}

/** Asks for the repository of a plugin that the catalogue doesn't list. */
export function GitImportForm({ address, onChange, onPreview }: GitImportFormProps) {
  const { t } = useI18n();
  const isBlank = address.trim() === "";
  function preview() {
    if (!isBlank) onPreview(gitImportParams(address));
  }
  return (
    <View style={styles.form}>
      <AddressField
        label={t("Plugin GitHub URL")}
        placeholder={REPOSITORY_EXAMPLE}
        value={address}
        onChangeText={onChange}
        onSubmitEditing={preview}
        autoFocus
      />
      <NativeActionButton
        label={t("Preview")}
        prominence="secondary"
        disabled={isBlank}
        onPress={preview}
      />
    </View>
  );
}

const styles = StyleSheet.create({ form: { gap: 12 } });
