import { later } from "#ui/frame/later.tsx";

export const LaterSearchSheet = later(async () => (await import("./search-sheet.tsx")).SearchSheet);
