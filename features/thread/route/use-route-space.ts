import { useIsFocused, useLocalSearchParams } from "expo-router";
import { useEffect, useState } from "react";
import { selectedSpaceId, selectSpace } from "#client/session/space.ts";
import { spaceOfChat } from "#ui/frame/open-chat.ts";
import {
  threadRouteSpaceOnFocus,
  threadSpaceRequest,
  threadSpaceSwitchResult,
} from "#ui/frame/thread-space.ts";
import { chatRouteParams } from "../header/chat-route-params.ts";

/** Selects the chat's space before the chat is shown, and again whenever it regains the focus. */
export function useRouteSpace(): "ready" | "switching" | "failed" {
  const params = useLocalSearchParams();
  const { botId, groupId } = chatRouteParams(params);
  const [openedIn] = useState(() => spaceOfChat(groupId ?? botId));
  const spaceId = params["spaceId"] ?? openedIn;
  const focused = useIsFocused();
  const [state, setState] = useState(() => ({
    appliedFocus: false,
    activeSpaceId: selectedSpaceId(),
    switchFailed: false,
  }));
  const liveSpaceId = selectedSpaceId();
  const applied = threadRouteSpaceOnFocus({ ...state, focused, liveSpaceId });
  if (applied.appliedFocus !== state.appliedFocus) setState(applied);
  const { activeSpaceId, switchFailed } = applied;

  const request = threadSpaceRequest(spaceId, activeSpaceId);
  const { action } = request;
  const target = request.action === "switch" ? request.spaceId : undefined;
  useEffect(() => {
    if (!focused) return undefined;
    const setFailed = (hasFailed: boolean) =>
      setState((now) => ({ ...now, switchFailed: hasFailed }));
    setFailed(action === "unavailable");
    if (!target) return undefined;
    let isOver = false;
    async function select(wanted: string) {
      const isSwitched = await selectSpace(wanted, () => !isOver).catch(() => false);
      if (isOver) return;
      const result = threadSpaceSwitchResult(wanted, isSwitched, selectedSpaceId());
      if (result === "ready") setState((now) => ({ ...now, activeSpaceId: wanted }));
      else setFailed(true);
    }
    void select(target);
    return () => {
      isOver = true;
    };
  }, [focused, action, target]);

  if (switchFailed || action === "unavailable") return "failed";
  return target ? "switching" : "ready";
}
