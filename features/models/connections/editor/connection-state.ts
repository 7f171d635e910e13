import type { Me } from "#contract/account/me.ts";
import type { ModelCatalogEntry, ModelOAuthBegin } from "#contract/models/catalog.ts";
import { cloudflareModelRouting, isCloudflareModelProvider } from "#contract/models/cloudflare.ts";
import { compatibleConnectionName } from "#contract/models/compatible-servers.ts";
import { connectionDisplayName } from "#contract/models/connection-names.ts";
import type { ModelCredential } from "#contract/models/connections.ts";
import { providerNameOf } from "#shared/models/catalog.ts";
import { connectionFormFields, type ModelConnectionForm } from "#shared/models/connection-form.ts";
import { initialModelProbeState, type ModelProbeState } from "#shared/models/probe.ts";
import type { ModelConnectionRequest } from "./connection-requests.ts";

/** Says beside which part of the form the feedback stands. */
export type FeedbackSection = "connection" | "probe" | "limits";

export interface Feedback {
  section: FeedbackSection;
  error?: string;
  notice?: string;
}

export const NO_FEEDBACK: Feedback = { section: "connection" };

export interface ConnectionState {
  provider: string;
  /** The request's at first, then that of the connection which was made. */
  credentialId: string | null;
  me: Me | undefined;
  catalog: readonly ModelCatalogEntry[];
  credentials: readonly ModelCredential[];
  /** Until the first load has ended, either way. */
  isLoading: boolean;
  form: ModelConnectionForm;
  /** It was refused after an earlier visit. */
  isReturned: boolean;
  probe: ModelProbeState;
  busy: "connect" | "disconnect" | null;
  feedback: Feedback;
  /** From the press of the sign-in button until the attempt ends. */
  isSigningIn: boolean;
  /** The sign-in that the card shows. */
  signIn: ModelOAuthBegin | null;
  pastedCode: string;
}

export const initialConnectionState = ({
  provider,
  credentialId,
}: ModelConnectionRequest): ConnectionState => ({
  provider,
  credentialId,
  me: undefined,
  catalog: [],
  credentials: [],
  isLoading: true,
  form: {
    ...connectionFormFields({ catalog: [], provider, modelId: "" }),
    apiKey: "",
    modelId: "",
    headerRows: null,
  },
  isReturned: false,
  probe: initialModelProbeState,
  busy: null,
  feedback: NO_FEEDBACK,
  isSigningIn: false,
  signIn: null,
  pastedCode: "",
});

export type ConnectionView = NonNullable<ReturnType<typeof connectionView>>;

/** The state with all that follows from it. There is none while the catalogue lacks the provider. */
export function connectionView(state: ConnectionState) {
  const { provider, form } = state;
  const entries = state.catalog.filter((entry) => entry.provider === provider);
  const selected = entries.find(({ id }) => id === form.modelId) ?? entries[0];
  if (!selected) return undefined;
  const credential = state.credentials.find(({ id }) => id === state.credentialId);
  const providerName = providerNameOf(selected);
  const { accountId, gatewayId } = form;
  return {
    ...state,
    selected,
    credential,
    displayName: credential
      ? connectionDisplayName(credential, providerName)
      : compatibleConnectionName(form.baseUrl, providerName),
    isBusy: state.busy !== null || state.isSigningIn,
    hasValidRouting:
      !isCloudflareModelProvider(provider) ||
      cloudflareModelRouting({ provider, accountId, gatewayId }) !== undefined,
  };
}
