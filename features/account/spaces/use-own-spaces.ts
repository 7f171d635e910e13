import { rpc } from "#client/api/rpc.ts";
import { useLoad } from "#ui/hooks/use-load.ts";

const none: { id: string; name: string }[] = [];

/** Empty until the spaces have loaded, and after a failure. */
export function useOwnSpaces() {
  const { data } = useLoad(
    async (signal) => {
      const { spaces } = await rpc("spaces/list", undefined, { signal });
      return spaces.map(({ id, name }) => ({ id, name }));
    },
    { when: "once" },
  );
  return data ?? none;
}
