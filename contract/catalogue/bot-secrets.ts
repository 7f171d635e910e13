import { oc } from "@orpc/contract";
import { z } from "zod";
import { BotSecretMetadata, BotSecretPutInput, StoredBotSecretName } from "../tools/secrets.ts";
import { BotTargetInput, Ok } from "./targets.ts";

/** One bot's own credentials. */
export const botSecrets = {
  list: oc.input(BotTargetInput).output(z.array(BotSecretMetadata)),
  put: oc.input(BotSecretPutInput).output(BotSecretMetadata),
  remove: oc.input(BotTargetInput.extend({ name: StoredBotSecretName })).output(Ok),
};
