import { expect, test, vi } from "vitest";

test("where site data is blocked, what is stored lasts as long as the page", async ({
  onTestFinished,
}) => {
  const blocked = vi.spyOn(globalThis, "localStorage", "get").mockImplementation(() => {
    throw new DOMException("The operation is insecure.", "SecurityError");
  });
  onTestFinished(() => blocked.mockRestore());
  const { pageStorage } = await import("./page-storage.ts");
  pageStorage.setItem("key", "value");
  expect(pageStorage.getItem("key")).toBe("value");
  pageStorage.removeItem("key");
  expect(pageStorage.getItem("key")).toBeNull();
});
