import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";

export type AskBlock = MessageBlockOf<"ask">;
export type AskAction = NonNullable<AskBlock["actions"]>[number];

const approvalActions = ["allow", "always", "deny"];

/** A request for something that the bot itself must not read. */
export function isSecretAskBlock(block: MessageBlock): boolean {
  return block.kind === "ask" && block.input === "secret" && !block.approvalEffectId;
}

/** A request to allow an action, as opposed to a question that has answers to choose from. */
export function isApprovalAskBlock(block: MessageBlock): boolean {
  if (block.kind !== "ask" || !block.approvalEffectId) return false;
  const ids = block.actions?.map(({ id }) => id) ?? [];
  const isComplete = ids.includes("allow") && ids.includes("deny");
  return isComplete && ids.every((id) => approvalActions.includes(id));
}

/** The action that an answer means, be it the action's id or its label typed by hand. */
export function resolveAskChoice(
  answer: string | null | undefined,
  actions: readonly AskAction[] | undefined,
): AskAction | undefined {
  const chosen = answer?.trim();
  if (!chosen) return undefined;
  return (
    actions?.find(({ id }) => id === chosen) ??
    actions?.find(({ label }) => label.trim().toLowerCase() === chosen.toLowerCase())
  );
}

export function selectedAskActionLabel(
  answer: string,
  actions: readonly AskAction[] | undefined,
): string {
  return resolveAskChoice(answer, actions)?.label ?? answer;
}
