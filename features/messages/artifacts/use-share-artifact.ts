import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import type { ArtifactTarget } from "../types.ts";
import { openMobileArtifact } from "./share-artifact.ts";

/** Downloads a thread's file and offers it to other programs. `alert` is the title of a failure. */
export function useShareArtifact(thread: ThreadTarget, file: ArtifactTarget, alert: string) {
  const { run, isBusy } = useAction();
  const share = () => openMobileArtifact(thread, file.artifactId, file.name, file.mimeType);
  return { isSharing: isBusy, share: () => void run(share, { alert }) };
}
