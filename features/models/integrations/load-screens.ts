/** One `import()` for all their routes: the start-up script lists a screen's parts at each. */
export const loadScreens = () => import("./screens.ts");
