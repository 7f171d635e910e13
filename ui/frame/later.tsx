import { type ComponentType, lazy, type ReactNode, Suspense, useState } from "react";

export interface Later<Props> {
  (props: Props): ReactNode;
  /** Fetches it before it is asked for, so that it stands there at once. */
  preload: () => Promise<unknown>;
}

/**
 * A component whose code comes when it is first shown. In a browser that is a script of its own:
 * what few people open at once shouldn't delay everyone's start.
 */
export function later<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): Later<Props> {
  let loaded: ComponentType<Props> | undefined;
  const preload = async () => (loaded = await load());

  function LaterComponent(props: Props) {
    // The same one for as long as it is shown: another would begin anew. After a failure the
    // error's screen has taken this one's place, and the next try asks the server again.
    const [Shown] = useState(() => loaded ?? lazy(async () => ({ default: await preload() })));
    return (
      <Suspense fallback={null}>
        <Shown {...props} />
      </Suspense>
    );
  }
  return Object.assign(LaterComponent, { preload });
}
