import { Redirect, useRouter } from "expo-router";
import { useEffect, useState } from "react";
import { ActivityIndicator, View } from "react-native";
import { rpc } from "#client/api/rpc.ts";
import { loadSessionToken } from "#client/session/session.ts";
import { forgetVerifiedUser } from "#client/session/verified-scope.ts";
import { useI18n } from "#i18n/t.ts";
import { forgetAwaitedCode } from "../frame/awaited-code.ts";
import { initialAuthMode, noteAccountDeleted, openWantedScreen } from "../frame/sign-in-routes.ts";
import { useRouteParams } from "../frame/use-route-params.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { SignInPage } from "./sign-in-page.tsx";

/** Whoever is signed in already is led on into the app. */
export function SignInScreen() {
  const { t } = useI18n();
  const { mode } = useRouteParams();
  const { background, mutedForeground } = useMobileTokens();
  const router = useRouter();
  const [isSignedIn, setSignedIn] = useState<boolean>();

  useEffect(() => {
    async function check() {
      const token = await loadSessionToken();
      if (!token) forgetVerifiedUser();
      setSignedIn(token !== "");
    }
    void check();
  }, []);

  async function openApp() {
    noteAccountDeleted(false);
    forgetAwaitedCode();
    // Home loads for itself what could not be read here.
    const me = await rpc("me").catch(() => undefined);
    if (router.canDismiss()) router.dismissAll(); // the choice of a server may lie on top
    // The survey leads on to the wanted screen by itself.
    const isNew = me?.needsSignupSurvey === true;
    router.replace(isNew ? "/signup-survey" : "/");
    if (!isNew) openWantedScreen();
  }

  if (isSignedIn) return <Redirect href="/" />;
  if (isSignedIn === undefined) {
    return (
      <View style={{ flex: 1, justifyContent: "center", backgroundColor: background }}>
        <ActivityIndicator aria-label={t("Loading…")} color={mutedForeground} />
      </View>
    );
  }
  return (
    <SignInPage
      initialMode={initialAuthMode(mode)}
      openApp={openApp}
      onOpenServer={() => router.navigate("/server")}
    />
  );
}
