import { randomUUID } from "node:crypto";
import { z } from "zod";
import { CREATE_SPACE_APPROVAL_NOTE } from "#shared/tools/approval-details.ts";
import { ask, say, show, type Turn } from "../steps.ts";
import type { Trick } from "../trick.ts";
import type { Workplace } from "../workplace.ts";

/** The answer of a user who changed the proposed instructions before applying them. */
const EditedInstructions = z.object({ instructions: z.string() });

const proposal = (place: Workplace) => ({
  text: "Update instructions?",
  approvalEffectId: randomUUID(),
  instructionUpdate: {
    botId: place.botId,
    before: place.instructions(),
    after: `${place.instructions()}\nKeep replies short.`.trim(),
    reason: "You asked for shorter replies.",
  },
  detail: "Keep replies short.",
  detailFormat: "text" as const,
  actions: [
    { id: "allow", label: "Apply" },
    { id: "deny", label: "Dismiss" },
  ],
});

const offerToolServer = (name: string, needsOAuth: boolean) =>
  function* (place: Workplace): Turn {
    const endpoint = `https://${needsOAuth ? "private" : "tools"}.example.com/mcp`;
    yield show({
      kind: "mcp_approval",
      name,
      serverId: place.addToolServer(name, endpoint).id,
      transport: "streamable_http",
      endpoint,
      needsOAuth,
      status: "pending",
    });
  };

export const setup: Trick[] = [
  {
    word: "space",
    shows: "a new space, if you agree",
    *turn(place) {
      const name = "Garden";
      const answer = yield ask({
        text: `Create space “${name}”?`,
        approvalEffectId: randomUUID(),
        approval: { kind: "create_space", name },
        detail: CREATE_SPACE_APPROVAL_NOTE,
        detailFormat: "text",
        actions: [
          { id: "allow", label: "Create space", outcome: "created" },
          { id: "deny", label: "Cancel", outcome: "cancelled" },
        ],
      });
      if (answer !== "allow") return yield* say("All right, no new space.");
      place.addSpace(name);
      return yield* say(`**${name}** is now among your spaces.`);
    },
  },
  {
    word: "instructions",
    shows: "I propose new instructions for myself",
    *turn(place) {
      const block = proposal(place);
      const answer = yield ask(block);
      if (answer === "deny" || answer === "") return yield* say("All right, I'll stay as I am.");
      place.setInstructions(
        answer === "allow"
          ? block.instructionUpdate.after
          : EditedInstructions.parse(JSON.parse(answer)).instructions,
      );
      return yield* say("Noted.");
    },
  },
  {
    word: "undo",
    shows: "instructions that I have already changed",
    *turn(place) {
      const block = proposal(place);
      const undoVersionId = place.setInstructions(block.instructionUpdate.after);
      const instructionUpdate = { ...block.instructionUpdate, undoVersionId };
      yield show({ ...block, kind: "ask", instructionUpdate, status: "answered", answer: "allow" });
    },
  },
  {
    word: "routine",
    shows: "something that I do every Monday",
    *turn(place) {
      const prompt = "Look through the week ahead, and tell me what I have to prepare.";
      const { name } = place.addRoutine({ name: "Week ahead", prompt, crons: ["0 9 * * 1"] });
      yield* say(`**${name}** runs every Monday at 9:00. You'll find it among my routines.`);
    },
  },
  {
    word: "connect",
    shows: "an app that I need",
    *turn() {
      yield show({
        kind: "app_connect",
        provider: "calendar",
        name: "Calendar",
        description: "See your events and add new ones",
        logo: null,
        status: "pending",
      });
    },
  },
  { word: "mcp", shows: "a tool server to approve", turn: offerToolServer("Weather", false) },
  {
    word: "oauth",
    shows: "a tool server that wants a sign-in",
    turn: offerToolServer("Notebook", true),
  },
];
