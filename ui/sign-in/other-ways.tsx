/*
 * Offers what lies beside the form: a passkey, single sign-on, a reset of the password and the
 * switch between the modes. What appears depends on the current mode and on the server's options.
 * Ways to sign in are handed to `signIn`, which also supplies the busy state; the links only
 * change the mode through `openForm`.
 */
import { StyleSheet, Text, View } from "react-native";
import type { AuthCapabilities } from "#contract/account/sign-in.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "../controls/button.tsx";
import { createFormStyles } from "../forms/form-styles.ts";
import { useThemedStyles } from "../theme/appearance.ts";
import { signInWithPasskey } from "./passkeys.ts";
import { SsoButton } from "./sso-button.tsx";
import { usePasskeysOffered } from "./use-sign-in-options.ts";
import type { SignIn } from "./use-sign-in.ts";

interface OtherWaysProps {
  signIn: SignIn;
  options: AuthCapabilities;
}

/** What stands below the form: the other ways to sign in, and the way to the other forms. */
export function OtherWays({ signIn, options }: OtherWaysProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createFormStyles);
  const hasPasskeys = usePasskeysOffered(options);
  const { isBusy, openForm } = signIn;
  const { mode } = signIn.form;
  const { sso } = options;
  // The passkey and the forgotten password belong to signing in alone, while single sign-on also
  // stands below the form for signing up. The link for a forgotten password needs three things
  // from the server: passwords, their reset and a `resetUrl`. If one is lacking, the link is left
  // out.
  return (
    <View style={styles.group}>
      {mode === "in" && hasPasskeys ? (
        <NativeActionButton
          label={t("Sign in with passkey")}
          prominence="secondary"
          fill
          icon={{ android: "key-outline" }}
          disabled={isBusy}
          onPress={() => signIn.externalSignIn(signInWithPasskey)}
        />
      ) : null}
      {sso && mode !== "forgot" ? <SsoButton signIn={signIn} name={sso.name} /> : null}
      {mode === "in" && options.passwordAuth && options.passwordReset && options.resetUrl ? (
        <NativeActionButton
          label={t("Forgot password?")}
          variant="text"
          onPress={() => openForm("forgot")}
          style={styles.centred}
        />
      ) : null}
      <ModeLink mode={mode} onOpen={openForm} />
    </View>
  );
}

/**
 * Both types are taken from `SignIn`, so a new mode there makes the compiler ask for its texts in
 * `ModeLink`.
 */
interface ModeLinkProps {
  mode: SignIn["form"]["mode"];
  onOpen: SignIn["openForm"];
}

/**
 * Leads from "in" to "up", and from both "up" and "forgot" back to "in".
 */
function ModeLink({ mode, onOpen }: ModeLinkProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createFormStyles);
  // The table is built on each render, so its texts follow the current language. "forgot" has no
  // prompt, and then only the link is drawn.
  const { prompt, label } = {
    in: { prompt: t("Don’t have an account?"), label: t("Sign up") },
    up: { prompt: t("Already have an account?"), label: t("Sign in") },
    forgot: { prompt: undefined, label: t("Back to sign in") },
  }[mode];
  return (
    <View style={line.row}>
      {prompt ? <Text style={styles.note}>{prompt}</Text> : null}
      <NativeActionButton
        label={label}
        variant="text"
        onPress={() => onOpen(mode === "in" ? "up" : "in")}
      />
    </View>
  );
}

/**
 * The link wraps below its prompt when a narrow screen or large text leaves no room beside it.
 */
const line = StyleSheet.create({
  row: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    justifyContent: "center",
    columnGap: 6,
  },
});
