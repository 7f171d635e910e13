/*
 * Declares the calls on tickets and their comments. Creating, updating and moving answer with the
 * ticket itself, while commenting answers with the new comment's schema. The input rules live with
 * the ticket schemas, except the bare ticket id that `comments` takes.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import { Id } from "../primitives.ts";
import {
  CommentTicketInput,
  CreateTicketInput,
  GetTicketInput,
  ListTicketsInput,
  ListTicketsOutput,
  MoveTicketInput,
  TicketCommentSchema,
  TicketSchema,
  UpdateTicketInput,
} from "../work/tickets.ts";

export const tickets = {
  list: oc.input(ListTicketsInput).output(ListTicketsOutput),
  get: oc.input(GetTicketInput).output(TicketSchema),
  create: oc.input(CreateTicketInput).output(TicketSchema),
  update: oc.input(UpdateTicketInput).output(TicketSchema),
  move: oc.input(MoveTicketInput).output(TicketSchema),
  comment: oc.input(CommentTicketInput).output(TicketCommentSchema),
  comments: oc.input(z.object({ ticketId: Id })).output(z.array(TicketCommentSchema)),
};
