/*
 * Declares one call that reports a screen and returns only an acknowledgement.
 */
import { oc } from "@orpc/contract";
import { AnalyticsScreenInput } from "../account/analytics.ts";
import { Ok } from "./targets.ts";

export const analytics = {
  screen: oc.input(AnalyticsScreenInput).output(Ok),
};
