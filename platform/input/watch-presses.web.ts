/** A finger's click follows its "pointerup" in a task of its own. */
const CLICK_DELAY_MS = 100;

/** A browser reports no click when the element is replaced between the press and the release. */
export function watchPresses(): () => Promise<void> {
  const watching = new AbortController();
  let busyUntil = 0;
  const listen = (type: string, duration: number) =>
    addEventListener(type, () => (busyUntil = performance.now() + duration), {
      capture: true,
      signal: watching.signal,
    });
  listen("pointerdown", Infinity);
  for (const end of ["pointerup", "pointercancel", "contextmenu"]) listen(end, CLICK_DELAY_MS);

  const isBusy = () => performance.now() < busyUntil;
  return async () => {
    while (isBusy()) await new Promise((resolve) => setTimeout(resolve, CLICK_DELAY_MS));
    watching.abort();
  };
}
