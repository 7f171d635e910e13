import { MEMORY_INDEX_PATH, type MemoryDocument } from "./memory.ts";

/** What a new memory index holds: only its heading. */
export function initialBotMemory(title: string): string {
  return `# ${title}\n\n`;
}

/** Whether a memory document holds nothing that anyone wrote. */
export function isEmptyBotMemory({
  path,
  content,
}: Pick<MemoryDocument, "path" | "content">): boolean {
  if (content.trim() === "") return true;
  if (path !== MEMORY_INDEX_PATH) return false;
  const [heading = ""] = content.split("\n", 1);
  return heading.startsWith("# ") && content === initialBotMemory(heading.slice(2));
}
