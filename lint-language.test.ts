import { RuleTester } from "oxlint/plugins-dev";
import { passT, takeHook } from "./lint-language.ts";

const calling = (call: string) => ({
  filename: `${import.meta.dirname}/ui/page.tsx`,
  code: `import { activityStatusLabel } from "./texts/activity-labels.ts"; ${call}`,
});

new RuleTester().run("A component hands on its language", passT, {
  valid: [calling("activityStatusLabel(status, t)"), calling("other(status)")],
  invalid: [{ ...calling("activityStatusLabel(status)"), errors: 1 }],
});

const hook = (code: string) => ({
  filename: `${import.meta.dirname}/ui/use-page.ts`,
  code: `import { t } from "#i18n/t.ts"; ${code}`,
});

const theme = 'import { mobileTokens, native } from "#ui/theme/appearance.ts";';

new RuleTester().run("What is drawn follows the language and the colours", takeHook, {
  valid: [
    hook('const usePage = () => ({ onPress: () => alert(t("Done")) })'),
    hook('const save = () => alert(t("Done")); const usePage = () => ({ onPress: save })'),
    hook("const label = (text, translate = t) => translate(text); const usePage = () => label(1)"),
    `${theme} export const createStyles = () => ({ color: native.label });`,
  ],
  invalid: [
    { ...hook('function usePage() { return t("Done"); }'), errors: 1 },
    { ...hook('const usePage = (list) => list.map(() => t("Done"))'), errors: 1 },
    { ...hook('const label = () => t("Done"); const usePage = () => label()'), errors: 1 },
    { code: `${theme} const Page = () => [mobileTokens().card, native.label];`, errors: 2 },
  ],
});
