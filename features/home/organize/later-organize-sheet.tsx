/*
 * Loads the organize sheet's code on demand, through a dynamic import.
 */
import { later, Nothing } from "#ui/frame/later.tsx";

export const LaterOrganizeSheet = later(
  async () => (await import("./organize-sheet.tsx")).OrganizeSheet,
  Nothing,
);
