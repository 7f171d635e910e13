import { NavigationBar } from "expo-navigation-bar";
import type { ComponentType } from "react";
import { StatusBar } from "react-native";
import type { ColorScheme } from "./overlay-look.ts";

interface SystemBarsProps {
  /** What the app draws below them. */
  colorScheme: ColorScheme;
}

/** Keeps the clock and the system's buttons readable on the app. */
export const SystemBars: ComponentType<SystemBarsProps> = ({ colorScheme }) => (
  <>
    <StatusBar barStyle={colorScheme === "light" ? "dark-content" : "light-content"} />
    <NavigationBar style={colorScheme === "light" ? "dark" : "light"} />
  </>
);
