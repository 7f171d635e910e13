import { chime, sunset } from "../media.ts";
import { show, type Turn } from "../steps.ts";
import { expenses, packingList } from "../texts.ts";
import type { Trick } from "../trick.ts";
import type { Workplace } from "../workplace.ts";

const attach = (text: string, name: string, mimeType: string, content: () => Buffer) =>
  function* (place: Workplace): Turn {
    const contentBase64 = content().toString("base64");
    yield show({ kind: "text", text }, place.addFile({ name, mimeType, contentBase64 }));
  };

export const files: Trick[] = [
  {
    word: "image",
    shows: "a picture of my own",
    turn: attach("I drew a sunset.", "sunset.png", "image/png", sunset),
  },
  {
    word: "audio",
    shows: "a sound to play",
    turn: attach("This is how I ring.", "chime.wav", "audio/wav", chime),
  },
  {
    word: "document",
    shows: "a markdown file",
    turn: attach("Here is what to pack.", "packing-list.md", "text/markdown", () =>
      Buffer.from(packingList),
    ),
  },
  {
    word: "file",
    shows: "a spreadsheet to save",
    turn: attach("Here is what the trip cost.", "expenses.csv", "text/csv", () =>
      Buffer.from(expenses),
    ),
  },
];
