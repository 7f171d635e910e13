import { useSettledSession } from "#ui/hooks/use-settled-session.ts";
import { Home, type HomeProps } from "./home.tsx";
import { InboxIndicator } from "./inbox-indicator.tsx";

/** Nothing of one session's inbox is left in the next. */
export function HomeSession(props: HomeProps) {
  const generation = useSettledSession();
  return generation === undefined ? <InboxIndicator /> : <Home key={generation} {...props} />;
}
