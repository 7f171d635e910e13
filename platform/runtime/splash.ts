import * as SplashScreen from "expo-splash-screen";

/** The picture that covers the app until its first screen is ready. */
export interface Splash {
  keep(): Promise<void>;
  hide(): Promise<void>;
}

export const splash: Splash = {
  keep: async () => {
    await SplashScreen.preventAutoHideAsync();
  },
  hide: async () => {
    await SplashScreen.hideAsync();
  },
};
