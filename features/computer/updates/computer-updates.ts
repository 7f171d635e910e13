import { rpc } from "#client/api/rpc.ts";
import { spaceSelectionSeq } from "#client/session/space.ts";
import { createComputerUpdates } from "#shared/computer/computer-updates.ts";
import { isUnauthorizedError } from "#shared/net/failures.ts";

export const computerUpdates = createComputerUpdates({
  async list() {
    const selection = spaceSelectionSeq();
    try {
      return await rpc("computer/updates");
    } catch (error) {
      // A 401 ends the polling, but this one was only about the space that has just been left.
      const hasMoved = isUnauthorizedError(error) && selection !== spaceSelectionSeq();
      throw hasMoved ? new Error("Space changed", { cause: error }) : error;
    }
  },
  start: (botId, action) => rpc(`computer/${action}`, { botId }),
  dismiss: (id) => rpc("computer/dismissUpdate", { id }),
});
