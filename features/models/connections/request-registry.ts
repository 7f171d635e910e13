/**
 * A route's parameters can't carry functions. So a screen that wants an answer from another one
 * keeps its request here and passes the id. After a reload of the app the registry is empty.
 */
export function createRequestRegistry<Request>() {
  const requests = new Map<string, Request>();
  let count = 0;
  return {
    open(request: Request): string {
      count += 1;
      requests.set(String(count), request);
      return String(count);
    },
    find: (id: string): Request | undefined => requests.get(id),
    close: (id: string): void => void requests.delete(id),
  };
}
