/** The run that the newest turn of a call has set off, and which replies belong to it. */
export function createTurnRun() {
  /** Unknown until the newest send has been answered, which may be after its reply or its end. */
  let runId: string | undefined;
  const endedRuns = new Map<string, { error: string | undefined }>();
  let lastReplyId: string | undefined;

  return {
    set: (id: string | undefined) => void (runId = id),
    noteEnd: (endedId: string, error: string | undefined) => void endedRuns.set(endedId, { error }),
    /** Undefined for as long as the run isn't known to be over. */
    outcome: () => (runId === undefined ? undefined : endedRuns.get(runId)),
    /** True once for each reply that isn't another run's. */
    takeReply(messageId: string, replyRunId: string | undefined) {
      const isOfOtherRun = runId !== undefined && replyRunId !== undefined && replyRunId !== runId;
      if (messageId === lastReplyId || isOfOtherRun) return false;
      lastReplyId = messageId;
      return true;
    },
  };
}
