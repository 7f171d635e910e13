import { z } from "zod";

/** Names a thing on a node; also safe as a file's name. */
export const NodeKey = z.string().regex(/^[a-zA-Z0-9_-]{1,100}$/);
export const NodeCounter = z.int().min(0);

/** A digest or a seal, as the server and its nodes write them. */
export const HexDigest = z.string().regex(/^[a-f0-9]{64}$/);

/** How much more storage than it has a node may promise. */
export const StorageOversellPercent = z.int().min(100).max(300);
