export type TaskQueue = <Result>(task: () => Promise<Result>) => Promise<Result>;

/** Each task starts when the one before has settled. Its failure reaches only whoever asked for it. */
export function createTaskQueue(): TaskQueue {
  let last: Promise<unknown> = Promise.resolve();
  return (task) => {
    const result = last.then(task, task);
    last = result;
    return result;
  };
}
