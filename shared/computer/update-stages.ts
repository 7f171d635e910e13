import { COMPUTER_UPDATE_STAGES, type ComputerUpdate } from "#contract/computers/computer.ts";

/** Apart from the store of jobs, which is in the start-up script: the contract's schemas are not. */
export const computerUpdateStages = (action: ComputerUpdate["action"]) =>
  COMPUTER_UPDATE_STAGES.filter((stage) => action !== "recover" || stage !== "saving");
