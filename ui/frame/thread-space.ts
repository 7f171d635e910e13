export type ThreadSpaceRequest =
  | { action: "show" }
  | { action: "unavailable" }
  | { action: "switch"; spaceId: string };

/** What a chat's screen has to do about the space that its route names. */
export function threadSpaceRequest(
  spaceId: unknown,
  activeSpaceId: string | null | undefined,
): ThreadSpaceRequest {
  if (spaceId === undefined || spaceId === null) return { action: "show" };
  const wanted = oneText(spaceId);
  if (!wanted) return { action: "unavailable" };
  return wanted === activeSpaceId ? { action: "show" } : { action: "switch", spaceId: wanted };
}

/** A parameter that a link gives once may still arrive in a list. */
function oneText(value: unknown): string {
  if (Array.isArray(value)) return value.length === 1 ? oneText(value[0]) : "";
  return typeof value === "string" ? value.trim() : "";
}

/** Another selection may have overtaken the switch. */
export const threadSpaceSwitchResult = (
  target: string,
  isSwitched: boolean,
  selected: string | null | undefined,
): "ready" | "failed" => (isSwitched && selected === target ? "ready" : "failed");

export interface ThreadRouteSpace {
  focused: boolean;
  /** The focus that `activeSpaceId` belongs to. */
  appliedFocus: boolean;
  activeSpaceId: string | null;
  /** The space that is selected now. */
  liveSpaceId: string | null;
  switchFailed: boolean;
}

/** A screen in the background keeps its space; it looks again when it comes back. */
export function threadRouteSpaceOnFocus(state: ThreadRouteSpace): ThreadRouteSpace {
  if (state.focused === state.appliedFocus) return state;
  if (!state.focused) return { ...state, appliedFocus: false };
  return {
    ...state,
    appliedFocus: true,
    activeSpaceId: state.liveSpaceId,
    switchFailed: false,
  };
}
