import { expect, test } from "vitest";
import { createEchoWatch } from "./early-echoes.ts";
import { fromAda, fromUser } from "./rows.fixture.ts";

const said = (seq: number, text: string) =>
  fromUser(`m${seq}`, { seq, blocks: [{ kind: "text", text }] });
const photo = (seq: number, artifactId: string) =>
  fromUser(`m${seq}`, {
    seq,
    blocks: [{ kind: "image", artifactId, name: "a.png", mimeType: "image/png" }],
  });
const leaving = (clientNonce: string, displayText: string) =>
  ({
    clientNonce,
    state: "pending",
    artifactIds: new Map(),
    payload: { displayText, attachments: [] },
  }) as const;

test("a message whose copy is there before the server's answer stands there once", () => {
  const without = createEchoWatch();
  const thread = [said(1, "ok"), fromAda("m2", { seq: 2 })];
  const first = leaving("first", "ok");
  expect(without([first], thread)).toEqual([first]);
  expect(without([first], [...thread, said(3, "something from elsewhere")])).toEqual([first]);
  const echoed = [...thread, said(3, "ok")];
  expect(without([first], echoed)).toEqual([]);

  const second = leaving("second", "ok");
  const growing = fromAda("progress:run", { seq: 2 }); // stands below what was written meanwhile
  expect(without([first, second], [...echoed, growing])).toEqual([second]);
  expect(without([{ ...first, state: "failed" }], echoed)).toHaveLength(1); // it says so itself
});

test.each(["before", "after"])(
  "a message stays when an earlier one with the same text arrives %s its answer",
  (order) => {
    const without = createEchoWatch();
    const thread = [fromAda("m1", { seq: 1 })];
    const echoed = [...thread, said(2, "ok")];
    const [first, second] = [leaving("first", "ok"), leaving("second", "ok")];
    without([{ ...second, state: "queued" }], thread);
    if (order === "after") without([{ ...first, acceptedSeq: 2 }, second], thread);
    expect(without([second], echoed)).toEqual([second]);
    expect(without([second], [...echoed, said(3, "ok")])).toEqual([]);
  },
);

test("a message that failed stays while it is tried again, also when its text was sent anew", () => {
  const without = createEchoWatch();
  const thread = [fromAda("m1", { seq: 1 })];
  const send = leaving("first", "ok");
  without([send], thread);
  const echoed = [...thread, said(2, "ok")];
  without([{ ...send, state: "failed" }], echoed);
  expect(without([send], echoed)).toEqual([send]);
  expect(without([send], [...echoed, said(3, "ok")])).toEqual([]);
});

test("a message that names another one is no copy, such as one from another device", () => {
  const without = createEchoWatch();
  const send = leaving("first", "ok");
  expect(without([send], [fromAda("m1", { seq: 1 })])).toEqual([send]);
  expect(without([send], [{ ...said(2, "ok"), clientNonce: "other" }])).toEqual([send]);
});

test("an older message with the same text is no copy, also when the chat is opened again", () => {
  const without = createEchoWatch();
  const send = leaving("first", "ok");
  const thread = [said(1, "ok"), fromAda("m2", { seq: 2 })];
  expect(without([send], undefined)).toEqual([send]); // nothing is loaded yet
  expect(without([send], thread)).toEqual([send]);
  expect(without([send], undefined)).toEqual([send]);
  expect(without([send], [...thread, said(3, "ok")])).toEqual([]);
});

test("a message with a photo is known by its upload, also after its answer was lost", () => {
  const without = createEchoWatch();
  const send = {
    ...leaving("first", ""),
    artifactIds: new Map([["own", "uploaded"]]),
    payload: { displayText: "", attachments: [{ name: "a.png" }] },
  };
  expect(without([send], [photo(1, "earlier")])).toEqual([send]);
  const echoed = [photo(1, "earlier"), photo(2, "uploaded")];
  expect(without([send], echoed)).toEqual([]);
  expect(without([{ ...send, state: "queued" }], echoed)).toEqual([]);
});
