const asked = new Map<string, boolean>();

/** Whether this build's Compose module draws a native view of this name. Each is asked for once. */
export function isComposeViewAvailable(name: string): boolean {
  let available = asked.get(name);
  if (available === undefined) {
    available = lookUp(name);
    asked.set(name, available);
  }
  return available;
}

function lookUp(name: string): boolean {
  try {
    return Boolean(globalThis.expo?.getViewConfig("ExpoUI", name));
  } catch {
    return false;
  }
}
