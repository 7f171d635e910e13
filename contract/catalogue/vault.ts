import { oc } from "@orpc/contract";
import { z } from "zod";
import { settingsScopeInput } from "../primitives.ts";
import {
  BotSecretMetadata,
  StoredBotSecretName,
  VaultPutInput,
  VaultRevealed,
  VaultRevealInput,
} from "../tools/secrets.ts";
import { Ok } from "./targets.ts";

/** The credentials that all bots may use. Only `reveal` gives a value out. */
export const vault = {
  list: oc.input(settingsScopeInput.optional()).output(z.array(BotSecretMetadata)),
  put: oc.input(VaultPutInput).output(BotSecretMetadata),
  reveal: oc.input(VaultRevealInput).output(VaultRevealed),
  remove: oc.input(settingsScopeInput.extend({ name: StoredBotSecretName })).output(Ok),
};
