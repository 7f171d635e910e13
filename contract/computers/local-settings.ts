/** Where a desktop installation sets on which computer its bots work, and the header that allows it. */
export const LOCAL_COMPUTER_HOST_PATH = "/api/desktop-settings/computer-host";
export const LOCAL_SETTINGS_TOKEN_HEADER = "x-tovela-local-settings-token";
