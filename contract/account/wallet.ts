/*
 * Checks the state of the wallet link and the input for paying through it. A purchase names a
 * merchant, an amount and a reason; a paid request either points to an existing purchase or
 * describes a new web request. Both share the address and reason rules, and their strict objects
 * refuse unknown keys.
 */
import { z } from "zod";
import { absoluteUrl } from "../addresses/urls.ts";
import { IsoDate } from "../primitives.ts";

/** The link to an outside wallet, with which bots can pay on the user's behalf. */
export const PaymentWalletStatusSchema = z.discriminatedUnion("status", [
  z.object({ status: z.literal("disconnected") }),
  z.object({
    status: z.literal("connecting"),
    /** Where the user confirms the link, with the code. */
    verificationUrl: z.url(),
    userCode: z.string(),
    expiresAt: IsoDate,
  }),
  z.object({ status: z.literal("connected"), connectedAt: IsoDate }),
]);
export type PaymentWalletStatus = z.infer<typeof PaymentWalletStatusSchema>;

/**
 * Trimming comes first, so spaces can't fill up the 100 characters.
 */
const reason = z.string().trim().min(100).max(1000);
const purchaseId = z.string().trim().min(1).max(100);

function httpsAddress(error: string) {
  return z
    .string()
    .trim()
    .max(2048)
    .refine((text) => {
      const url = absoluteUrl(text);
      return url?.protocol === "https:" && !url.username && !url.password;
    }, error);
}

/**
 * Text fields are trimmed before their checks, so " EUR " matches the three-letter pattern and
 * comes out as "eur".
 */
export const PurchaseRequestInput = z.strictObject({
  merchantName: z.string().trim().min(1).max(200),
  merchantUrl: httpsAddress("Use the HTTPS page the purchase is made on"),
  merchantAccountId: z
    .string()
    .trim()
    .regex(/^[A-Za-z0-9_]{1,128}$/, "Use the merchantAccountId the page snapshot shows")
    .optional(),
  amount: z.int().min(1).max(100_000_000),
  currency: z
    .string()
    .trim()
    .regex(/^[A-Za-z]{3}$/, "Use a three-letter currency code")
    .toLowerCase(),
  reason,
});
export type PurchaseRequestInput = z.infer<typeof PurchaseRequestInput>;

export const PurchaseIdInput = z.strictObject({ id: purchaseId });
export type PurchaseIdInput = z.infer<typeof PurchaseIdInput>;

export const PURCHASE_CARD_FIELDS = ["number", "expiry", "cvc", "postal_code"] as const;

/**
 * Methods are trimmed and put in upper case before they are looked up here, so " post " is read as
 * "POST". Names added to this list must be in upper case to match.
 */
export const PAID_REQUEST_METHODS = ["GET", "POST", "PUT", "PATCH", "DELETE"] as const;

/** Those that carry the caller's identity or steer the connection. */
const refusedHeaders = new Set([
  "authorization",
  "proxy-authorization",
  "cookie",
  "host",
  "content-length",
  "connection",
  "keep-alive",
  "transfer-encoding",
  "upgrade",
  "te",
  "trailer",
]);

/**
 * Values may be empty but hold no line break, which would otherwise end the header line. Names are
 * compared in lower case with the refused ones, so "Cookie" is caught too. Exactly 20 headers
 * pass; "A" and "a" count as two, being separate keys.
 */
const headers = z
  .record(
    z.string(),
    z
      .string()
      .max(2048)
      .regex(/^[^\r\n]*$/, "Header values are one line"),
  )
  .refine(
    (map) => Object.keys(map).every((name) => /^[A-Za-z0-9-]{1,64}$/.test(name)),
    "Use plain header names",
  )
  .refine((map) => Object.keys(map).length <= 20, "At most 20 headers")
  .refine(
    (map) => !Object.keys(map).some((name) => refusedHeaders.has(name.toLowerCase())),
    "Credentials, cookies and connection headers can't be sent",
  );

/** A web request that costs money, or the purchase that already paid for it. */
export const PaidRequestInput = z.union([
  z.strictObject({ purchase: purchaseId }),
  z
    .strictObject({
      url: httpsAddress("Use an HTTPS URL"),
      method: z.string().trim().toUpperCase().pipe(z.enum(PAID_REQUEST_METHODS)).default("GET"),
      headers: headers.optional(),
      body: z.string().max(65_536).optional(),
      reason,
    })
    .refine(({ method, body }) => body === undefined || method !== "GET", {
      path: ["body"],
      error: "A GET request has no body",
    }),
]);
export type PaidRequestInput = z.infer<typeof PaidRequestInput>;
