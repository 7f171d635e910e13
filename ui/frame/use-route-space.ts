/*
 * Ties a screen to its space: finds out which one it belongs to, selects it while the screen has
 * the focus and reports how far that has got. The space comes from the route's params, or else
 * from the chat that the screen was opened with. Each render weighs it against the applied
 * selection, and one effect then carries out the resulting request through `selectSpace`.
 */
import { useIsFocused, useNavigation } from "expo-router";
import { useEffect, useState } from "react";
import { subscribeSpaceGone } from "#client/api/space-recovery.ts";
import { selectedSpaceId, selectSpace } from "#client/session/space.ts";
import { spaceOfChat } from "./open-chat.ts";
import {
  threadRouteSpaceOnFocus,
  threadSpaceRequest,
  threadSpaceSwitchResult,
} from "./thread-space.ts";
import { useRouteParams } from "./use-route-params.ts";

/** Selects the screen's space before it is shown, and again whenever it regains the focus. */
export function useRouteSpace(): "ready" | "switching" | "failed" | "gone" {
  const { spaceId: named, groupId, botId } = useRouteParams();
  const navigation = useNavigation<{ setParams: (params: object) => void }>();
  // Looked up once, at the first render; a param that comes as a list counts by its first entry.
  const [openedIn] = useState(() => named ?? spaceOfChat([groupId ?? botId].flat()[0]));
  const spaceId = named ?? openedIn;
  const isNamed = named !== undefined;
  // The address then leads back here after a reload, whatever space is selected by then.
  useEffect(() => {
    if (!isNamed && openedIn !== null) navigation.setParams({ spaceId: openedIn });
  }, [navigation, isNamed, openedIn]);

  const focused = useIsFocused();
  const [state, setState] = useState(() => ({
    appliedFocus: false,
    activeSpaceId: selectedSpaceId(),
    switchFailed: false,
  }));
  const liveSpaceId = selectedSpaceId();
  const applied = threadRouteSpaceOnFocus({ ...state, focused, liveSpaceId });
  // Set while rendering, so React renders again with it before the children. The comparison ends
  // this: once `appliedFocus` matches, nothing more is set.
  if (applied.appliedFocus !== state.appliedFocus) setState(applied);
  const { activeSpaceId, switchFailed } = applied;

  const request = threadSpaceRequest(spaceId, activeSpaceId);
  const { action } = request;
  const target = request.action === "switch" ? request.spaceId : undefined;
  const [goneSpaceId, setGone] = useState<string>();
  useEffect(() => subscribeSpaceGone(setGone), []);
  // During a switch the space being switched to counts, otherwise the active one.
  const isGone = goneSpaceId !== undefined && goneSpaceId === (target ?? activeSpaceId);
  useEffect(() => {
    if (!focused || isGone) return undefined;
    const setFailed = (hasFailed: boolean) =>
      setState((now) => ({ ...now, switchFailed: hasFailed }));
    // Also clears an earlier failure, so that regaining the focus tries again.
    setFailed(action === "unavailable");
    if (!target) return undefined;
    let isOver = false;
    async function select(wanted: string) {
      const isSwitched = await selectSpace(wanted, () => !isOver).catch(() => false);
      if (isOver) return;
      // Read anew, as the selection may have moved during the wait.
      const result = threadSpaceSwitchResult(wanted, isSwitched, selectedSpaceId());
      if (result === "ready") setState((now) => ({ ...now, activeSpaceId: wanted }));
      else setFailed(true);
    }
    void select(target);
    return () => {
      isOver = true;
    };
  }, [focused, isGone, action, target]);

  if (isGone) return "gone";
  if (switchFailed || action === "unavailable") return "failed";
  return target ? "switching" : "ready";
}
