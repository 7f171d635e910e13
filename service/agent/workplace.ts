import { type ArtifactRow, artifactBlock, newArtifact, type NewFile } from "../artifacts.ts";
import type { Chats } from "../chats.ts";
import { withInstructions } from "../instructions.ts";
import { toolServers } from "../integrations/tool-servers.ts";
import { newBot } from "../new-chat.ts";
import { addRoutine, type NewRoutine } from "../routines.ts";
import type { Store } from "../store.ts";
import type { Thread } from "../threads.ts";

export type Workplace = ReturnType<typeof workplace>;

/** What a bot can see and change beyond its messages. */
export function workplace(
  store: Store,
  chats: Chats,
  { thread, botId, userId }: { thread: Thread; botId: string; userId: string },
) {
  return {
    botId,
    /** Another bot of this space, a member of the group if there is one. */
    colleague() {
      const others = chats.inSpace(thread.spaceId).bots.filter(({ id }) => id !== botId);
      return others.find(({ id }) => thread.botIds.includes(id)) ?? others[0];
    },
    instructions: () => chats.bots.get(botId)?.instructions ?? "",
    /** Returns the id of the version that was replaced. */
    setInstructions(instructions: string) {
      const bot = chats.bots.get(botId);
      if (!bot) return undefined;
      const changed = chats.bots.save(withInstructions(bot, instructions, "Changed in the chat"));
      return changed.instructionHistory?.[0]?.id;
    },
    addSpace: (name: string) => chats.addSpace(name, userId),
    addBot: (name: string, title: string) =>
      chats.bots.save({ ...newBot(thread.spaceId, name), title, parentBotId: botId }),
    addRoutine: (routine: NewRoutine) => addRoutine(store, botId, routine),
    addToolServer: (name: string, endpoint: string) =>
      toolServers(store).add(
        { user: { id: userId }, space: { id: thread.spaceId } },
        { name, endpoint },
      ),
    /** Returns the block that shows it. */
    addFile: (file: NewFile) =>
      artifactBlock(store.table<ArtifactRow>("artifacts").save(newArtifact(thread, file))),
  };
}
