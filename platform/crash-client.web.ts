/** The same client: it finds out itself that it runs in a page. */
export * from "./crash-client.ts";
