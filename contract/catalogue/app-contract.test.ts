/*
 * Guards the assembled contract against procedures that go missing, appear unannounced or move to
 * another group. A recursive walk turns the router into paths, which are then counted per
 * top-level key and in total. Adding a procedure means changing both its group's count and the
 * total.
 */
import { type AnyContractRouter, isContractProcedure } from "@orpc/contract";
import { expect, test } from "vitest";
import { appContract } from "./app-contract.ts";

/**
 * A procedure ends the recursion and yields its path, such as "bots/list"; a nested router passes
 * its longer path down, so any depth is counted.
 */
function procedures(contract: AnyContractRouter, path: string[] = []): string[] {
  if (isContractProcedure(contract)) return [path.join("/")];
  return Object.entries(contract).flatMap(([key, child]) => procedures(child, [...path, key]));
}

/** As many procedures as each group has, in the order in which servers and clients list them. */
const groups = {
  runControl: 3,
  platform: 41,
  analytics: 1,
  aiConsent: 3,
  health: 1,
  me: 1,
  preferences: 2,
  spaces: 4,
  bootstrap: 1,
  deployment: 2,
  security: 1,
  updater: 3,
  models: 18,
  bots: 18,
  groups: 9,
  botSections: 5,
  threads: 15,
  computer: 20,
  memory: 8,
  routines: 7,
  scratchpad: 4,
  boards: 4,
  tickets: 7,
  skills: 10,
  agentSkills: 5,
  availability: 3,
  marketplace: 1,
  capabilities: 6,
  mcp: 14,
  onboarding: 6,
  integrationSetup: 2,
  connections: 7,
  messaging: 13,
  approvalRules: 3,
  autoReview: 2,
  spaceSettings: 2,
  artifacts: 7,
  usage: 2,
  export: 1,
  notifications: 3,
  search: 1,
  links: 1,
  runs: 1,
  paymentWallet: 3,
  voice: 10,
  externalConversations: 1,
  agentSecrets: 3,
  vault: 4,
  botSecrets: 3,
};

test("the catalogue is complete and in order", () => {
  const counted = Object.entries(appContract).map(([key, child]) => [
    key,
    procedures(child).length,
  ]);
  // Comparing arrays of pairs makes the order count; toEqual on two plain objects would ignore it.
  expect(counted).toEqual(Object.entries(groups));
  expect(procedures(appContract)).toHaveLength(292);
});
