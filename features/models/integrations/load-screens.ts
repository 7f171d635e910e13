/** One `import()` for three routes: the start-up script lists all parts of a screen at each. */
export const loadScreens = () => import("./apps/screens.ts");
