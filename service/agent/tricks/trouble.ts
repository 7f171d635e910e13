/*
 * Shows what a chat looks like when something goes wrong, at two different moments. Entries with a
 * `turn` let a run start, which then fails or ends in silence. Entries with a `refusal` are asked
 * before any bot sees the message, and the error they return turns it down.
 */
import { ORPCError } from "@orpc/server";
import { MODEL_REQUIRED_SEND_ERROR } from "#shared/runs/send-errors.ts";
import { fail, failing, say, think, useTool } from "../steps.ts";
import type { Trick } from "../trick.ts";

export const trouble: Trick[] = [
  {
    word: "fail",
    shows: "a run that fails",
    *turn() {
      yield* useTool("web_search", "Searching the web");
      // The tool steps come first, so the run breaks off midway and not at its start.
      yield fail('429: {"error":{"message":"Daily limit"}}');
    },
  },
  {
    word: "retired",
    shows: "a model that its provider has withdrawn",
    turn: () => failing('404: {"error":{"message":"The model does not exist"}}'),
  },
  { word: "silence", shows: "a run that ends without a word", turn: () => think() },
  {
    word: "refuse",
    shows: "a message that the server turns down",
    refusal: () => new ORPCError("BAD_REQUEST", { message: "This message was turned down." }),
  },
  {
    word: "nomodel",
    shows: "no model is connected",
    refusal: () => new ORPCError("BAD_REQUEST", { message: MODEL_REQUIRED_SEND_ERROR }),
  },
  {
    word: "noimages",
    shows: "a model that takes pictures only as files",
    // Undefined lets the message pass, and the turn below then answers it. With "confirm", or with
    // no value, the conflict is returned.
    refusal: ({ imageHandling }) =>
      imageHandling === "file"
        ? undefined
        : new ORPCError("CONFLICT", {
            message: "This model can't read images.",
            data: { reason: "model_image_input_unsupported" },
          }),
    turn: () => say("As a file I can take it."),
  },
];
