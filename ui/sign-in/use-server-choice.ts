/*
 * Keeps the typed server address and carries out saving or resetting it. Both go through run,
 * which lets one change happen at a time and closes the screen on success or shows the error.
 */
import { useEffect, useRef, useState, useSyncExternalStore } from "react";
import { resetApiBase, saveApiBase } from "#client/account/server-change.ts";
import { type AddressResult, probeApiBase, usesCustomApiBase } from "#client/session/address.ts";
import { currentApiBase, subscribeApiBase } from "#client/session/server.ts";

/** What the screen for the server's address holds. `leave` is called once at most. */
export function useServerChoice(leave: () => void) {
  const server = useSyncExternalStore(subscribeApiBase, currentApiBase, currentApiBase);
  const [address, setAddress] = useState(server);
  const [error, setError] = useState<string>();
  const [isBusy, setBusy] = useState(false);
  // A ref, because isBusy changes only with the next render and two quick presses would both still
  // find it false.
  const isRunning = useRef(false);
  const isOpen = useRef(true);

  useEffect(() => {
    // Set again here because React may clean up and rerun an effect on the same component, as
    // Strict Mode does.
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  function close() {
    if (!isOpen.current) return;
    isOpen.current = false;
    leave();
  }

  async function run(change: () => Promise<AddressResult | undefined>) {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    setError(undefined);
    const result = await change();
    isRunning.current = false;
    setBusy(false);
    if (result?.ok) close();
    else setError(result?.error);
  }

  async function probeAndSave() {
    const found = await probeApiBase(address);
    if (!found.ok) return found;
    // Whoever left during the probe no longer wants the change, so nothing is saved.
    return isOpen.current ? saveApiBase(found.url) : undefined;
  }

  return {
    address,
    edit: (typed: string) => {
      setAddress(typed);
      setError(undefined);
    },
    error,
    isBusy,
    canReset: usesCustomApiBase(server) || address.trim() !== server,
    save: () => run(probeAndSave),
    reset: () => run(resetApiBase),
    close,
  };
}
