/**
 * How much an avatar may move: never; while its bot works; also with a blink while it rests; or
 * whenever it can be seen.
 */
export type AvatarMotionMode = "static" | "lazy" | "live" | "running";
