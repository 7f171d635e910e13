// The bot's last words when the server stops a turn that runs in circles. The thread recognises
// them and says the same in the reader's language.

const loopGuardStop =
  /^I got stuck calling (.+) with the same input (\d+) times in a row without making progress, so I stopped early\. Try rephrasing this, or ask me to try a different approach\.$/;

export function loopGuardStopText(tool: string, count: number): string {
  return `I got stuck calling ${tool} with the same input ${count} times in a row without making progress, so I stopped early. Try rephrasing this, or ask me to try a different approach.`;
}

export function parseLoopGuardStopText(text: string): { tool: string; count: number } | undefined {
  const [, tool, count] = loopGuardStop.exec(text) ?? [];
  return tool === undefined ? undefined : { tool, count: Number(count) };
}

export function isLoopGuardStopText(text: string): boolean {
  return loopGuardStop.test(text);
}

export function toolBudgetStopText(limit: number): string {
  return `Stopped: more than ${limit} tool calls in one turn.`;
}

export function parseToolBudgetStopText(text: string): { limit: number } | undefined {
  const limit = /^Stopped: more than (\d+) tool calls in one turn\.$/.exec(text.trim())?.[1];
  return limit === undefined ? undefined : { limit: Number(limit) };
}
