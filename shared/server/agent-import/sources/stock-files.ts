/*
 * Tells whether a file is still an unchanged template, without keeping the templates themselves. A
 * text is reduced to its hash and length, and the result is looked up in the list for its file
 * name or, for Hermes, in the single persona list.
 */
import { withLineFeeds, withoutByteOrderMark } from "./items.ts";

/* The fingerprints of the templates that a new home starts with, one for each published version. */

const openClawTemplates = new Map(
  Object.entries({
    "SOUL.md": `
    1f9d4935:1656 66fe660b:231 82870d3:1786 873a4faf:1498 a5c8dc95:1549 af6fe3ed:745 cb9241e4:1729
    df5bcffe:1512 df78b67:1656 e80e4a50:584
  `,
    "AGENTS.md": `
    137b71c6:7781 1caa69dc:4199 2070d0:6398 22c4726a:1678 23f38c2a:8018 25e18af:7090 288c9b41:7744
    3354b623:3289 370c9ded:5874 4c86afec:6252 4f98b85c:6698 65334a9:3739 6696556:7781
    7064896c:6396 76cd4ca8:7777 7e087f3e:6396 8607cdd7:7249 8e3716be:8339 95da6431:2858
    962caa7d:7759 96d9010a:5160 9a6d39a5:8622 9c52be88:6319 a6ba2dd6:7107 aa5757bc:7650
    ab709141:799 b1265948:6267 b3b00390:7786 b457dab3:7847 b8fcb34f:7126 b9642cf6:1772
    bad6ba44:7699 bc9db760:8334 befed9d5:8245 c3ecb2fe:8321 c869319:7587 cd69aee4:6678
    d25a1ade:7956 d435846:7870 e21d8010:4205 ef6cae44:3942 ff02ccbc:979
  `,
    "USER.md": `
    2d4d6bd8:470 51eae270:470 5acbcfd1:528 9eb15e46:108 ab00c734:1125 d1a38684:860
  `,
    "IDENTITY.md": `
    1edd46fa:619 41832300:619 4cfe096f:677 6756052b:1382 6e534d55:474 7872e205:1437 8a45e3c2:616
    a1d6223f:67 cba3e7cc:1259 d556da7a:413
  `,
  }),
);

/**
 * Written just as `fingerprint` prints them. A change to that function makes these entries and the
 * ones above useless.
 */
const hermesPersonas = "26056aef:527 69b6eff9:513 6b620b40:315 f1cdbf05:667 f6791ed3:665";

/** The 32-bit FNV-1a hash of the text's UTF-8 and its length, whatever its white space is like. */
export function fingerprint(text: string): string {
  // Runs of white space become one space, so new line endings or wrapping don't count as an edit.
  const bytes = new TextEncoder().encode(text.replace(/\s+/g, " ").trim());
  // `Math.imul` keeps the low 32 bits exact, where a plain product could outgrow the precision of
  // a number.
  const hash = bytes.reduce((sum, byte) => Math.imul(sum ^ byte, 0x01000193), 0x811c9dc5);
  // `>>> 0` makes the hash unsigned. Leading zeros aren't printed, which is why some listed hashes
  // have only seven digits.
  return `${(hash >>> 0).toString(16)}:${bytes.length}`;
}

function isAmong(fingerprints: string, text: string): boolean {
  return fingerprints.split(/\s+/).includes(fingerprint(text));
}

export function isOpenClawDefault(fileName: string, text: string): boolean {
  const templates = openClawTemplates.get(fileName);
  if (templates === undefined) return false;
  // The byte order mark and carriage returns must go first, or the pattern wouldn't find "---" at
  // the start. The lazy group also allows front matter with no lines in it.
  const body = withLineFeeds(withoutByteOrderMark(text)).replace(/^---\n(?:.*?\n)??---\n/s, "");
  return isAmong(templates, body);
}

export function isHermesDefault(text: string): boolean {
  // Front matter isn't removed here, so adding some makes a persona count as changed.
  return isAmong(hermesPersonas, text);
}
