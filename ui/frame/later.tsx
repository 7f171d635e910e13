import { type ComponentType, type ReactNode, useEffect, useState } from "react";

export interface Later<Props> {
  (props: Props): ReactNode;
  /** Fetches it before it is asked for, so that it stands there at once. */
  preload: () => Promise<unknown>;
}

const Nothing = () => null;

/**
 * A component whose code comes when it is first shown. In a browser that is a script of its own:
 * what few people need at once shouldn't delay everyone's start. Until then `Waiting` stands there.
 * (React's own `lazy` keeps it standing there for up to 300 ms longer.)
 */
export function later<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  Waiting: ComponentType<Props> = Nothing,
): Later<Props> {
  let loaded: { Component: ComponentType<Props> } | undefined;
  const preload = async () => (loaded ??= { Component: await load() });

  function LaterComponent(props: Props) {
    const [shown, setShown] = useState(loaded);
    const [failure, setFailure] = useState<{ error: unknown }>();
    useEffect(() => {
      if (!shown) preload().then(setShown, (error: unknown) => setFailure({ error }));
    }, [shown]);
    // The error's screen takes this one's place, and its next try asks the server again.
    if (failure) throw failure.error;
    return shown ? <shown.Component {...props} /> : <Waiting {...props} />;
  }
  return Object.assign(LaterComponent, { preload });
}
