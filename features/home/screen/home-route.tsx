import { useSplitView } from "#ui/split/split-view.ts";
import { HomeSession } from "./home-session.tsx";
import { PickChatPane } from "./pick-chat-pane.tsx";

/** On a wide window the inbox stands beside all screens, and so beside this one. */
export function HomeRoute() {
  const { split } = useSplitView();
  return split ? <PickChatPane /> : <HomeSession />;
}
