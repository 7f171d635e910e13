import { useState } from "react";
import type { MessageActionProps } from "#features/messages/types.ts";
import { bringReader } from "#platform/input/bring-reader.ts";
import type { MessageRowModel } from "../types.ts";

/**
 * For the views of a message that the person has jumped to. The first one takes them there, and only
 * once: the message may be laid out anew while they have gone on.
 */
export function useFoundRef({
  highlighted,
  enableJump,
}: Pick<MessageRowModel, "highlighted" | "enableJump">): MessageActionProps["ref"] {
  const [take] = useState(takeOnce);
  return highlighted && enableJump ? take : undefined;
}

function takeOnce(): NonNullable<MessageActionProps["ref"]> {
  let isTaken = false;
  return (view) => {
    if (!view || isTaken) return;
    isTaken = true;
    bringReader(view);
  };
}
