import { type ReactNode, type Ref, type RefObject, useId, useState } from "react";
import { TextInput, type TextInputInstance, type TextInputProps, View } from "react-native";
import { FormError } from "../controls/form-error.tsx";
import { NativeSymbol } from "../controls/symbol.tsx";
import { useMobileTokens, useThemedStyles } from "../theme/appearance.ts";
import { createFormStyles } from "./form-styles.ts";

export interface FormFieldProps extends Omit<TextInputProps, "placeholder" | "ref"> {
  ref?: Ref<TextInputInstance>;
  label: string;
  /** Stands in for the label while the field is empty. */
  placeholder?: string;
  error?: string | undefined;
  /** Where Return leads. Without it the field is the last one. */
  next?: RefObject<TextInputInstance | null> | undefined;
  /** In a sheet or on a card, whose colour the usual fill would vanish in. */
  isOnCard?: boolean;
  /** Looks like the name of the field below it, which it is. */
  isHeading?: boolean;
  /** Looks like what it is for. Take `SearchField`. */
  isSearch?: boolean;
  /** At the end of the field. */
  children?: ReactNode;
}

/** Browsers paint fields that they fill in; this puts the paint off for a day. */
const unpainted: object = {
  transitionProperty: "background-color",
  transitionDuration: "86400s",
};

export function FormField(props: FormFieldProps) {
  const { label, error, next, isOnCard, isHeading, isSearch, children, style, ...input } = props;
  const tokens = useMobileTokens();
  const styles = useThemedStyles(createFormStyles);
  const [isFocused, setFocused] = useState(false);
  const errorId = useId();
  const validity: object = {
    "aria-invalid": error ? true : undefined,
    "aria-describedby": error ? errorId : undefined,
  };
  return (
    <View style={styles.fieldGroup}>
      <View
        style={[
          styles.field,
          isOnCard && styles.fieldOnCard,
          isHeading && styles.headingField,
          isSearch && styles.searchField,
          isFocused && styles.focusedField,
          error ? styles.wrongField : null, // also while it is being mended
        ]}
      >
        {isSearch ? (
          <NativeSymbol android="search-outline" size={18} color={tokens.mutedForeground} />
        ) : null}
        <TextInput
          placeholder={label}
          placeholderTextColor={tokens.mutedForeground}
          aria-label={label}
          {...validity}
          blurOnSubmit={false} // what is wrong is mended where it was typed
          returnKeyType="go"
          {...input}
          {...(next && { returnKeyType: "next", onSubmitEditing: () => next.current?.focus() })}
          onFocus={(event) => {
            setFocused(true);
            input.onFocus?.(event);
          }}
          onBlur={(event) => {
            setFocused(false);
            input.onBlur?.(event);
          }}
          style={[
            styles.input,
            isHeading && styles.headingInput,
            isSearch && styles.searchInput,
            unpainted,
            style,
          ]}
        />
        {children}
      </View>
      <FormError id={errorId} text={error} />
    </View>
  );
}
