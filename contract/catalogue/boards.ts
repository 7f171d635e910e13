/*
 * Declares board reads, renaming and a subscription, whose reply is a stream of events rather than
 * one value.
 */
import { eventIterator, oc } from "@orpc/contract";
import { z } from "zod";
import { BoardEventSchema, BoardSchema, RenameBoardInput } from "../work/boards.ts";

export const boards = {
  list: oc.output(z.array(BoardSchema)),
  get: oc.output(BoardSchema),
  rename: oc.input(RenameBoardInput).output(BoardSchema),
  subscribe: oc.output(eventIterator(BoardEventSchema)),
};
