import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { MessageActionProps } from "../types.ts";
import { QuietLine } from "./quiet-line.tsx";

export interface AppCardsProps {
  blocks: readonly MessageBlock[];
  actionProps: MessageActionProps;
}

/** The apps that a message asks to connect, then the tool servers that it asks to approve. */
export function AppCards({ blocks, actionProps }: AppCardsProps) {
  const apps = blocks.filter(({ kind }) => kind === "app_connect");
  const servers = blocks.filter(({ kind }) => kind === "mcp_approval");
  return [...apps, ...servers].map((block, index) => (
    <QuietLine key={index} text={"name" in block ? block.name : ""} actionProps={actionProps} />
  ));
}
