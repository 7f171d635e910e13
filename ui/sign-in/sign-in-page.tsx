/*
 * Draws the sign-in screen and chooses its content from one shared state object. SignInPage calls
 * useSignIn once and hands the result down, so the forms, buttons and errors below it read and
 * change the same form. A sent link takes over the body; otherwise SignInBody goes from failed or
 * loading options to a server without a form, then the code step, and last the credentials with
 * the other ways.
 */
import { ActivityIndicator, Text, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "../controls/button.tsx";
import { FormError } from "../controls/form-error.tsx";
import { FormPage } from "../forms/form-page.tsx";
import { createFormStyles } from "../forms/form-styles.ts";
import { useMobileTokens, useThemedStyles } from "../theme/appearance.ts";
import { CodeForm } from "./code-form.tsx";
import { CredentialsForm } from "./credentials-form.tsx";
import { OtherWays } from "./other-ways.tsx";
import { ServerLink } from "./server-link.tsx";
import { hasSignInForm, planSignIn, type SignInMode, signInTitle } from "./sign-in-form.ts";
import { SsoButton } from "./sso-button.tsx";
import { type SignIn, useSignIn } from "./use-sign-in.ts";
import { WelcomeBots } from "./welcome-bots.tsx";

interface SignInPageProps {
  /**
   * Read for the first render alone, since useSignIn makes it the starting state. The mode kept
   * with an awaited code for this server wins over it.
   */
  initialMode: SignInMode;
  /** Leads into the app. */
  openApp: () => Promise<void>;
  onOpenServer: () => void;
}

export function SignInPage({ initialMode, openApp, onOpenServer }: SignInPageProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createFormStyles);
  const signIn = useSignIn(initialMode, openApp);
  const { form, options } = signIn;
  // Stays false while the options load, so the title then follows the mode. SignInBody asks
  // planSignIn the same question, which keeps title and body in step.
  const entersCode = options !== undefined && planSignIn(options, form).entersCode;
  return (
    <FormPage footer={<ServerLink server={signIn.server} onPress={onOpenServer} />}>
      <WelcomeBots />
      <Text role="heading" accessibilityLiveRegion="polite" style={styles.title}>
        {signInTitle(form.mode, form.isLinkSent || entersCode, t)}
      </Text>
      {/* As high as the longest form with an error, so that the title stays where it is. */}
      <View style={{ minHeight: 328, gap: 24 }}>
        {form.isLinkSent ? <LinkSent signIn={signIn} /> : <SignInBody signIn={signIn} />}
      </View>
    </FormPage>
  );
}

/**
 * Going back runs openForm, which clears isLinkSent and so brings SignInBody back. The address
 * stays in the form.
 */
function LinkSent({ signIn }: { signIn: SignIn }) {
  const { t } = useI18n();
  const styles = useThemedStyles(createFormStyles);
  return (
    <View style={styles.group}>
      <Text style={styles.note}>{signIn.form.email.trim()}</Text>
      <NativeActionButton
        label={t("Back to sign in")}
        variant="text"
        onPress={() => signIn.openForm("in")}
        style={styles.centred}
      />
    </View>
  );
}

function SignInBody({ signIn }: { signIn: SignIn }) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  const { options, form } = signIn;
  // Must come before the check for missing options: they are missing after a failure too, and the
  // spinner would turn with no way to retry.
  if (signIn.haveOptionsFailed) return <OptionsFailed onRetry={signIn.retryOptions} />;
  if (!options) return <ActivityIndicator aria-label={t("Loading…")} color={mutedForeground} />;
  if (!hasSignInForm(options)) return <SsoAlone signIn={signIn} name={options.sso?.name} />;
  if (planSignIn(options, form).entersCode) return <CodeForm signIn={signIn} />;
  // The key gives each mode a freshly mounted CredentialsForm, while the typed fields survive a
  // switch because they live in signIn.form.
  return (
    <>
      <CredentialsForm key={form.mode} signIn={signIn} options={options} />
      <OtherWays signIn={signIn} options={options} />
    </>
  );
}

function OptionsFailed({ onRetry }: { onRetry: () => void }) {
  const { t } = useI18n();
  const styles = useThemedStyles(createFormStyles);
  return (
    <View style={styles.group}>
      <View style={styles.centred}>
        <FormError text={t("Could not load sign-in options")} />
      </View>
      <NativeActionButton label={t("Retry")} prominence="secondary" fill onPress={onRetry} />
    </View>
  );
}

/**
 * Without a provider's name there is no button, only the place for the error.
 */
function SsoAlone({ signIn, name }: { signIn: SignIn; name: string | undefined }) {
  const styles = useThemedStyles(createFormStyles);
  return (
    <View style={styles.group}>
      {name ? <SsoButton signIn={signIn} name={name} isOnlyWay /> : null}
      <FormError text={signIn.error} />
    </View>
  );
}
