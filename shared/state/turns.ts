/** For work of which only the latest counts: a late answer to an earlier request is dropped. */
export function createTurns() {
  let latest = 0;
  function note() {
    const own = latest;
    return () => own === latest;
  }
  return {
    /** Overtakes all earlier work. The function returned says whether this work is still the latest. */
    begin() {
      latest += 1;
      return note();
    },
    /** As `begin`, but overtakes nothing. */
    note,
    /** Overtakes all work without beginning any. */
    cancel() {
      latest += 1;
    },
  };
}
