import type { Href } from "expo-router";
import type { SettingsTarget } from "#ui/settings/settings-target.ts";
import { createRequestRegistry } from "../request-registry.ts";

export interface ConnectedModel {
  provider: string;
  modelId: string;
  credentialId: string;
}

export interface ModelConnectionRequest {
  provider: string;
  /** The address that a compatible server's form starts with. */
  baseUrl?: string | undefined;
  /** The connection to edit; null makes a new one. */
  credentialId: string | null;
  makeDefault?: boolean;
  target?: SettingsTarget;
  /**
   * Leads on after a connect: the route that it gives takes the screen's place, and without one the
   * screen goes back. `hasFocus()` is false once the person has left, and the route would go unused.
   */
  onConnected?: (model: ConnectedModel, hasFocus: () => boolean) => Promise<Href | undefined>;
}

export const {
  open: openModelConnection,
  find: modelConnectionRequest,
  close: closeModelConnection,
} = createRequestRegistry<ModelConnectionRequest>();
