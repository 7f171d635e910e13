import { expect, test, vi } from "vitest";
import { newClientId } from "#shared/composer/client-id.ts";
import { resolveComposerSendPlan } from "#shared/composer/send-plan.ts";
import { alerts } from "#tests/alerts.ts";
import { answerNext } from "#tests/next-answer.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { rpc } from "../api/rpc.ts";
import { selectSpace } from "../session/space.ts";
import { prepareUnsentSends } from "./outbox-scope.ts";
import { createUnsentSend, queueUnsentSend } from "./queue-send.ts";
import { giveBackStrandedSends } from "./stranded-sends.ts";
import "./retry-triggers.ts";

vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const service = serviceForEachTest();

async function writeRefused(text: string) {
  await service.fault({ procedure: "threads/send", status: 400 });
  await prepareUnsentSends();
  const entry = createUnsentSend(
    {
      originThreadKey: service.botId,
      displayText: text,
      botTarget: service.botId,
      reroutedToGroup: false,
      plan: resolveComposerSendPlan({ text, mentions: [], hasAttachments: false }),
      attachments: [],
    },
    newClientId,
  );
  await queueUnsentSend(entry);
}

test("a message in a space that is newer than the list isn't taken for one in a deleted space", async () => {
  await writeRefused("in the old space");
  const list = Promise.withResolvers<unknown>();
  const asked = answerNext("spaces/list", list.promise);
  const givingBack = giveBackStrandedSends();
  await asked;
  const old = await rpc("spaces/list");
  await selectSpace((await rpc("spaces/create", { name: "Garden" })).id);
  await writeRefused("in the new space");
  alerts.splice(0);
  list.resolve(old);
  await givingBack;
  expect(alerts).toEqual([]);

  void answerNext("spaces/list", old); // as after the deletion of the new space
  await giveBackStrandedSends();
  expect(alerts).toMatchObject([{ message: "This chat was deleted.\n\nin the new space" }]);
});
