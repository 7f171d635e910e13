/*
 * Builds the stack of settings screens from the route table and gives each a header title. The
 * stack sits inside one route of an outer navigator, so the layout looks itself up there to learn
 * which of its screens is the first. That screen's back button closes all settings, while later
 * ones keep the stack's own. The same kind of closer is registered for use outside this component.
 */
import { Stack, useNavigation, useRoute } from "expo-router";
import { useNavigationState } from "expo-router/react-navigation";
import { useEffect } from "react";
import { useWindowDimensions } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { HeaderBack } from "../frame/header-buttons.tsx";
import { NamedScreen } from "../frame/named-screen.tsx";
import { inRouterOrder } from "../frame/root-screens.ts";
import { settingsRoutes } from "../frame/settings-routes.ts";
import {
  registerSettingsSheet,
  settingsSheetCloser,
  type SheetNavigation,
} from "../frame/settings-sheet.ts";
import { stackOptions } from "../frame/stack-options.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { glassHeaderOptions } from "../theme/header-options.ts";

/**
 * Sorted once when the module loads. Titles stay untranslated here and pass through `t` on each
 * render, so they can follow the language.
 */
const screens = Object.entries(settingsRoutes)
  .map(([name, route]) => ({ name, ...route }))
  .toSorted(inRouterOrder);

/** All settings are one entry among the app's screens, which closes as a whole. */
export function SettingsLayout() {
  const { t } = useI18n();
  const tokens = useMobileTokens();
  const window = useWindowDimensions();
  const navigation = useNavigation<SheetNavigation>();
  const close = settingsSheetCloser(navigation);
  const sheetKey = useRoute().key;
  // Finds this layout's own route in the outer navigator and takes the first route nested in it.
  // The nested state may not exist yet; the key is then undefined and matches no screen.
  const firstScreenKey = useNavigationState(
    ({ routes }) => routes.find(({ key }) => key === sheetKey)?.state?.routes[0]?.key,
  );

  // What the registration returns becomes the effect's cleanup, run before a new `navigation` is
  // registered and on unmount.
  useEffect(() => registerSettingsSheet(settingsSheetCloser(navigation)), [navigation]);

  return (
    <Stack
      screenLayout={({ children, options }) => (
        // A plugin's or skill's header is empty until it has loaded, but its page needs a name.
        <NamedScreen title={options.title || t("Settings")}>{children}</NamedScreen>
      )}
      screenOptions={({ route }) => ({
        ...stackOptions(tokens, window),
        headerBackButtonMenuEnabled: false,
        ...(route.key === firstScreenKey && {
          headerBackVisible: false,
          headerLeft: () => <HeaderBack label={t("Back")} onPress={close} />,
        }),
      })}
    >
      {screens.map(({ name, title, isNamed }) => (
        <Stack.Screen
          key={name}
          name={name}
          options={({ route }) => namedOptions(isNamed ? route.params : undefined, t(title))}
        />
      ))}
    </Stack>
  );
}

/**
 * Route parameters come from outside, so `name` may be absent, empty or a list. Only a non-empty
 * string becomes the title; with `{ name: "" }` the translated title of the route stands.
 */
function namedOptions(params: object | undefined, fallback: string) {
  const name = params && "name" in params ? params.name : undefined;
  return glassHeaderOptions(typeof name === "string" && name ? name : fallback);
}
