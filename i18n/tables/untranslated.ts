import {
  API_KEY_EXAMPLE,
  GRAPHQL_ENDPOINT_EXAMPLE,
  MCP_SERVER_EXAMPLE,
  MENTION_LABEL,
  MODEL_SERVER_EXAMPLE,
  OPENAPI_JSON_EXAMPLE,
  ZODODOZE_SERVER_EXAMPLE,
} from "../field-examples.ts";
import type { Messages } from "../messages.ts";

/** Examples that read the same in every language. */
export const UNTRANSLATED: Messages = Object.fromEntries(
  [
    API_KEY_EXAMPLE,
    GRAPHQL_ENDPOINT_EXAMPLE,
    MCP_SERVER_EXAMPLE,
    MENTION_LABEL,
    MODEL_SERVER_EXAMPLE,
    OPENAPI_JSON_EXAMPLE,
    ZODODOZE_SERVER_EXAMPLE,
  ].map((text) => [text, text]),
);
