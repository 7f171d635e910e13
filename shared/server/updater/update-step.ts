/** Run as one executable with exactly these arguments, and never through a shell. */
export interface Command {
  command: string;
  args: string[];
}

export interface UpdateStep extends Command {
  id: string;
  label: string;
}

export function updateStep(id: string, label: string, command: Command): UpdateStep {
  return { id, label, ...command };
}

export const git = (...args: string[]): Command => ({ command: "git", args });

export function repointRemoteStep(remote: string, url: string): UpdateStep {
  const label = "Point the checkout at the chosen repository";
  return updateStep("remote", label, git("remote", "set-url", remote, url));
}
