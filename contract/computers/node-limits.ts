/** The version of what the server and its compute nodes say to each other. */
export const MANAGED_NODE_PROTOCOL = 1;

const MIB = 1024 * 1024;

export const NODE_GATEWAY_MAX_BODY_BYTES = 10 * MIB;
export const NODE_GATEWAY_MAX_RESULT_BYTES = 24 * MIB;

/** Of one piece of streamed output. */
export const NODE_OUTPUT_CHUNK_CHARS = 262_144;
/** Up to here an operation may stream output. */
export const NODE_OUTPUT_MAX_OFFSET = 64 * MIB;

/** The least time for which a node holds an operation. */
export const NODE_OPERATION_LEASE_MS = 90_000;
