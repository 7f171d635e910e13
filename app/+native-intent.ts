export { redirectSystemPath } from "#ui/lifecycle/incoming-links.ts";
