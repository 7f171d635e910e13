import { RuleTester } from "oxlint/plugins-dev";
import { passT } from "./lint-language.ts";

const calling = (call: string) => ({
  filename: `${import.meta.dirname}/ui/page.tsx`,
  code: `import { activityStatusLabel } from "./texts/activity-labels.ts"; ${call}`,
});

new RuleTester().run("A component hands on its language", passT, {
  valid: [calling("activityStatusLabel(status, t)"), calling("other(status)")],
  invalid: [{ ...calling("activityStatusLabel(status)"), errors: 1 }],
});
