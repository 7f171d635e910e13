/*
 * Tests what the purchase and paid request schemas accept, how they normalise it, and the exact
 * path and message of each refusal. The refusal cases change one valid input at a time, so exactly
 * one problem is expected.
 */
import { expect, test } from "vitest";
import { PaidRequestInput, PurchaseRequestInput } from "./wallet.ts";

/**
 * Exactly the shortest reason allowed, so the shared inputs sit on the limit of 100 characters.
 */
const reason = "x".repeat(100);
const purchase = {
  merchantName: "Shop",
  merchantUrl: "https://shop.example/cart",
  amount: 100,
  currency: " EUR ",
  reason,
};
const request = { url: "https://api.example/v1", reason };

/**
 * Turns issues into pairs of path and message; valid input gives undefined, not an empty list.
 */
function problems(schema: typeof PurchaseRequestInput | typeof PaidRequestInput, input: unknown) {
  return schema
    .safeParse(input)
    .error?.issues.map(({ path, message }) => [path.join("."), message]);
}

test("what is read of valid input", () => {
  expect(PurchaseRequestInput.parse(purchase).currency).toBe("eur");
  expect(PaidRequestInput.parse({ purchase: " p1 " })).toEqual({ purchase: "p1" });
  expect(PaidRequestInput.parse(request)).toEqual({ ...request, method: "GET" });
  expect(PaidRequestInput.parse({ ...request, method: " post ", body: "{}" })).toMatchObject({
    method: "POST",
  });
});

test.each([
  [
    { merchantUrl: "http://shop.example" },
    "merchantUrl",
    "Use the HTTPS page the purchase is made on",
  ],
  [
    { merchantUrl: "https://me@shop.example" },
    "merchantUrl",
    "Use the HTTPS page the purchase is made on",
  ],
  [
    { merchantAccountId: "a-b" },
    "merchantAccountId",
    "Use the merchantAccountId the page snapshot shows",
  ],
  [{ currency: "EURO" }, "currency", "Use a three-letter currency code"],
])("purchase with %o", (change, path, message) => {
  expect(problems(PurchaseRequestInput, { ...purchase, ...change })).toEqual([[path, message]]);
});

// The missing `purchase` rules out the union's first form, so zod reports the second form's own
// issues. The body case names no method: the default GET is filled in before the body is checked.
// The 21 headers are one over the limit.
test.each([
  [{ url: "http://api.example" }, "url", "Use an HTTPS URL"],
  [{ body: "{}" }, "body", "A GET request has no body"],
  [{ headers: { a_b: "1" } }, "headers", "Use plain header names"],
  [{ headers: { a: "1\n2" } }, "headers.a", "Header values are one line"],
  [
    { headers: Object.fromEntries(Array.from({ length: 21 }, (_, index) => [`h${index}`, "1"])) },
    "headers",
    "At most 20 headers",
  ],
  [
    { headers: { Cookie: "1" } },
    "headers",
    "Credentials, cookies and connection headers can't be sent",
  ],
])("paid request with %o", (change, path, message) => {
  expect(problems(PaidRequestInput, { ...request, ...change })).toEqual([[path, message]]);
});
