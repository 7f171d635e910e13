interface Routine {
  name: string;
  prompt: string;
}

/** What asks a bot to run a routine. */
export function inboundRoutineBlock({ name, prompt }: Routine): string {
  return `Run routine "${name}":\n${prompt.trim()}`;
}

/** The prompts of the routines whose blocks a message begins with, each block on lines of its own. */
export function inboundRoutinePrompts(text: string, routines: readonly Routine[]): string[] {
  // One block may be the beginning of another, so the longer one is tried first.
  const candidates = routines
    .map((routine) => ({
      block: `${inboundRoutineBlock(routine)}\n`,
      prompt: routine.prompt.trim(),
    }))
    .toSorted((a, b) => b.block.length - a.block.length);
  const blockAt = (start: number) => candidates.find(({ block }) => text.startsWith(block, start));
  const prompts: string[] = [];
  let position = 0;
  for (let found = blockAt(0); found; found = blockAt(position)) {
    prompts.push(found.prompt);
    position += found.block.length;
  }
  return prompts;
}
