import { useNavigation } from "expo-router";
import { useEffect, useEffectEvent, useState } from "react";
import { useRouteParams } from "#ui/frame/use-route-params.ts";

interface ModelParams {
  /** "model" when a failed run has sent the person here. */
  focus?: string;
  /** The key that the bot model screen hands back; empty for the space's default. */
  model?: string | undefined;
}

/** Takes a picked model from the route, and opens "Advanced" whenever the route is about the model. */
export function useModelParams(selectModel: (key: string) => void) {
  const { focus, model } = useRouteParams<{ focus?: string; model?: string }>();
  const navigation = useNavigation<{ setParams: (params: ModelParams) => void }>();
  const isAsked = focus === "model" || model !== undefined;
  const [isOpenedForModel] = useState(isAsked);
  const [isExpanded, setExpanded] = useState(isAsked);
  const [wasAsked, setWasAsked] = useState(isAsked);
  if (isAsked !== wasAsked) {
    setWasAsked(isAsked);
    if (isAsked) setExpanded(true);
  }

  const take = useEffectEvent((key: string) => {
    navigation.setParams({ model: undefined });
    selectModel(key);
  });
  useEffect(() => {
    if (model !== undefined) take(model);
  }, [model]);

  return { isOpenedForModel, isExpanded, toggle: () => setExpanded(!isExpanded) };
}
