import { rpc } from "#client/api/rpc.ts";
import type { SpaceActivity } from "../types.ts";

/** What the bots of the selected space do now and did lately. */
export async function fetchSpaceActivity(): Promise<SpaceActivity> {
  const [active, recent] = await Promise.all([
    rpc("runs/list", { filter: "active" }),
    rpc("runs/list", { filter: "recent" }),
  ]);
  return { active: active.runs, recent: recent.runs };
}
