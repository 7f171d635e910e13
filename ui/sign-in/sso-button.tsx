import { Text } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { hasBrowserSession } from "#platform/device/browser-session.ts";
import { NativeActionButton } from "../controls/button.tsx";
import { createFormStyles } from "../forms/form-styles.ts";
import { useThemedStyles } from "../theme/appearance.ts";
import { continueWithSso } from "./single-sign-on.ts";
import type { SignIn } from "./use-sign-in.ts";

interface SsoButtonProps {
  signIn: SignIn;
  /** Of the identity provider. */
  name: string;
  /** The server knows no other way to sign in. */
  isOnlyWay?: boolean;
}

/** The provider's way back leads to the phone's app alone, so a browser says that instead. */
export function SsoButton({ signIn, name, isOnlyWay = false }: SsoButtonProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createFormStyles);
  if (!hasBrowserSession) {
    return (
      <Text style={[styles.note, { textAlign: "center" }]}>
        {t("To continue with {name}, use the app on your phone.", { name })}
      </Text>
    );
  }
  return (
    <NativeActionButton
      label={t("Continue with {name}", { name })}
      disabled={signIn.isBusy}
      onPress={() => signIn.externalSignIn(continueWithSso)}
      {...(!isOnlyWay && { prominence: "quiet", style: styles.centred })}
    />
  );
}
