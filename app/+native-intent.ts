export { redirectSystemPath } from "#ui/frame/incoming-links.ts";
