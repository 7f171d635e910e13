// Keys that are easy to mistype or may be replaced one day. The screens and the message tables both
// take them from here, so that they can't drift apart. Hand them to `t` like any other text.

/** What a screen reader says for a mention chip. */
export const MENTION_LABEL = "@{name}";

/** The question before an artifact or a routine is deleted. Its quotation marks are straight ones. */
export const DELETE_QUOTED_NAME = 'Delete "{name}"?';

export const API_KEY_EXAMPLE = "sk-…";
export const MODEL_SERVER_EXAMPLE = "http://127.0.0.1:8000/v1";

export const MCP_SERVER_EXAMPLE = "https://example.com/mcp";
export const GRAPHQL_ENDPOINT_EXAMPLE = "https://example.com/graphql";
export const OPENAPI_JSON_EXAMPLE = "https://example.com/openapi.json";
export const ZODODOZE_SERVER_EXAMPLE = "https://zododoze.example/mcp";

/** The tool server that the integrations screen offers with a fixed address. A name, so no key. */
export const PRESET_SERVER_NAME = "Toolquay";
export const CONNECT_PRESET_SERVER = `Connect ${PRESET_SERVER_NAME}`;
export const PRESET_SERVER_TOKEN = `${PRESET_SERVER_NAME} token`;
