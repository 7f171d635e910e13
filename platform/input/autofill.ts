/** For a masked field into which nobody's stored password belongs. */
export const noStoredPassword: "off" | "new-password" = "off";
