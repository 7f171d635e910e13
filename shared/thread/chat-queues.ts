export type SerialQueue = <Result>(task: () => Promise<Result>) => Promise<Result>;

function settledWithin(work: Promise<unknown>, limitMs: number): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, limitMs);
    const finish = () => {
      clearTimeout(timer);
      resolve();
    };
    work.then(finish, finish);
  });
}

/** One task after the other. A task that hangs holds up the next one only so long. */
export function createSerialQueue(limitMs = 10_000): SerialQueue {
  let gate: Promise<void> | undefined;
  return (task) => {
    const before = gate;
    const result = before ? before.then(task) : task();
    const opened = (before ?? Promise.resolve()).then(() => settledWithin(result, limitMs));
    gate = opened;
    void opened.finally(() => {
      if (gate === opened) gate = undefined;
    });
    return result;
  };
}

/** Calls for one chat wait for each other, those for different chats don't. */
export function createChatQueues(limitMs = 10_000) {
  const queues = new Map<string, SerialQueue>();
  return <Result>(chat: string, task: () => Promise<Result>): Promise<Result> => {
    const queue = queues.get(chat) ?? createSerialQueue(limitMs);
    queues.set(chat, queue);
    return queue(task);
  };
}
