import * as Updates from "expo-updates";

export interface UpdateLogEntry {
  code: string;
  level: string;
  timestamp: number;
  message: string;
}

/** New versions of the app's code that arrive while it is installed. */
export interface AppUpdates {
  isEnabled: boolean;
  /** Of the update that runs; null for the code that came with the installed app. */
  runningId: string | null;
  /** When the running code was made. */
  createdAt: Date | null;
  channel: string | null;
  /** Resolves with whether there is a newer version. */
  check(): Promise<boolean>;
  fetch(): Promise<void>;
  /** Starts the app again, with the version that was fetched if there is one. */
  reload(reason?: string): Promise<void>;
  readLog(maxAge: number): Promise<UpdateLogEntry[]>;
}

export const appUpdates: AppUpdates = {
  isEnabled: Updates.isEnabled,
  runningId: Updates.isEmbeddedLaunch ? null : Updates.updateId,
  createdAt: Updates.createdAt,
  channel: Updates.channel,
  check: async () => (await Updates.checkForUpdateAsync()).isAvailable,
  fetch: async () => {
    await Updates.fetchUpdateAsync();
  },
  reload: () => Updates.reloadAsync(),
  readLog: (maxAge) => Updates.readLogEntriesAsync(maxAge),
};
