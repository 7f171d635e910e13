/*
 * Carries out the actions of the connection screen: loading, saving a key or limits, signing in
 * and disconnecting. Form edits and sign-in are built on the same store, so all of them see one
 * state and one `busy` mark. An action notes the focus before its first await and asks afterwards
 * whether that visit still lasts, as an answer may come when another screen is showing. `enter`
 * starts a visit, and the function it returns must be called to end it.
 */
import { savedCompatibleEndpointMatches } from "#contract/models/compatible-servers.ts";
import type { ModelConnectInput } from "#contract/models/connections.ts";
import { MAX_MODEL_CONTEXT_WINDOW, MAX_MODEL_MAX_TOKENS } from "#contract/models/limits.ts";
import { t } from "#i18n/t.ts";
import { announce } from "#platform/input/announce.ts";
import { hideKeyboard } from "#platform/input/typing.ts";
import { modelConnectRequest, type ModelLimitField } from "#shared/models/connect-request.ts";
import { leaveScreen } from "#ui/frame/leave-screen.ts";
import type { ModelConnectionRequest } from "./connection-requests.ts";
import { type ConnectionView, NO_FEEDBACK } from "./connection-state.ts";
import { createConnectionStore } from "./connection-store.ts";
import { createFormEdits } from "./form-edits.ts";
import { createProviderSignIn } from "./provider-sign-in.ts";

export type ConnectionEditor = ReturnType<typeof createConnectionEditor>;

/** What each section of the screen is given. */
export interface SectionProps {
  view: ConnectionView;
  editor: ConnectionEditor;
}

/**
 * These are functions so that the text is translated when an error occurs, not when the module
 * loads.
 */
const limitErrors: Record<ModelLimitField, () => string> = {
  maxTokens: () =>
    t("Enter a whole number from 1 to {max} for maximum output tokens.", {
      max: MAX_MODEL_MAX_TOKENS,
    }),
  maxImagesPerPrompt: () => t("Enter a whole number from 1 to 1000 for the image limit."),
  contextWindow: () =>
    t("Enter a whole number from 1 to {max} for the context limit.", {
      max: MAX_MODEL_CONTEXT_WINDOW,
    }),
};

/** All that can be done on the connection screen. Nothing here fails: failures become feedback. */
export function createConnectionEditor(request: ModelConnectionRequest) {
  const store = createConnectionStore(request);
  const { call, change } = store;
  const edits = createFormEdits(store);
  const signIn = createProviderSignIn(store);

  async function load(): Promise<void> {
    const hasFocus = store.noteFocus();
    change({ isLoading: true, feedback: NO_FEEDBACK });
    try {
      await store.load();
    } catch (failure) {
      // A load whose visit is over stays silent and leaves `isLoading` alone, since a later visit
      // may be loading by then.
      if (hasFocus()) store.fail("connection", failure, t("Could not load model settings"));
    }
    if (hasFocus()) change({ isLoading: false });
  }

  /** When the answer to an earlier try got lost, this one changes the connection that it made. */
  async function connect(input: ModelConnectInput) {
    if (input.credentialId) return call("models/connect", input);
    const { baseUrl } = input;
    let isNew = false;
    // Either `create` runs, or a listed connection is recognised by `isIt` as the one from the
    // earlier try. `isNew` tells the two apart.
    const { made } = await store.makeConnection({
      create(options) {
        isNew = true;
        return call("models/connect", input, options);
      },
      // Without an address the provider alone decides; with one, the addresses must match as well.
      isIt: (listed) =>
        listed.provider === input.provider &&
        (!baseUrl || savedCompatibleEndpointMatches(baseUrl, listed.baseUrl)),
    });
    if (isNew) return made;
    // The id is noted before the request, so it is kept even if that request fails.
    change({ credentialId: made.id });
    return call("models/connect", { ...input, credentialId: made.id });
  }

  async function connectKey(settingsOnly = false): Promise<void> {
    const view = store.view();
    if (!view || view.isBusy) return;
    const plan = modelConnectRequest({ ...view, settingsOnly, makeDefault: store.placement });
    // An incomplete form is passed over in silence, while an invalid limit gets a message. Neither
    // sends a request.
    if (plan.status === "incomplete") return;
    const section = settingsOnly ? "limits" : "connection";
    hideKeyboard();
    if (plan.status === "invalid") {
      change({ feedback: { section, error: limitErrors[plan.field]() } });
      return;
    }
    const hasFocus = store.noteFocus();
    change({ busy: "connect", feedback: { section } });
    try {
      const { id: credentialId } = await connect(plan.input).catch((failure: unknown) => {
        // Only a failed connect keeps the typed form for another try. A failure in the
        // continuation further down comes after the key was accepted.
        store.keepForm(hasFocus);
        throw failure;
      });
      // From here on a second save changes this connection, and doesn't make another.
      const { form } = store.read();
      // The form is read afresh because it may have changed during the request. The accepted key
      // is emptied, but saving just the limits leaves a typed key in place.
      change({ credentialId, form: settingsOnly ? form : { ...form, apiKey: "" } });
      const connected = { modelId: plan.activeModelId, credentialId };
      await store.finishConnecting(section, hasFocus, plan.savingLimitOnly ? undefined : connected);
    } catch (failure) {
      // Unlike a failed load, this is reported even after the person has left, which is why
      // `hasFocus` goes along.
      store.fail(section, failure, t("Could not connect this provider"), hasFocus);
    }
    // Success and failure both end here; if `busy` stayed set, no later disconnect could start.
    change({ busy: null });
  }

  async function disconnectCredential(): Promise<void> {
    const view = store.view();
    if (!view?.credential || view.busy) return;
    const { provider, credential, displayName } = view;
    const hasFocus = store.noteFocus();
    // A sign-in under way is ended first, so that it can't finish while the connection is being
    // removed.
    signIn.cancelSignIn();
    change({ busy: "disconnect", feedback: NO_FEEDBACK });
    try {
      await call("models/disconnect", { provider, credentialId: credential.id });
      announce(t("Disconnected {provider}.", { provider: displayName }));
      // After the person has left, closing a screen would close the wrong one, so only the
      // providers are refreshed.
      if (hasFocus()) leaveScreen();
      else store.refreshProviders();
    } catch (failure) {
      store.fail("connection", failure, t("Could not disconnect this provider"), hasFocus);
    }
    change({ busy: null });
  }

  return {
    read: store.read,
    subscribe: store.subscribe,
    ...edits,
    ...signIn,
    load,
    connectKey,
    disconnectCredential,
    /** For when the screen gains the focus. Returns what is to be done when it loses it. */
    enter(): () => void {
      // A search that was dropped on leaving would go on for ever if this load failed.
      store.probes.reset();
      void load();
      return () => {
        // From here on this visit's `hasFocus` functions answer no, so requests still running
        // won't close a screen.
        store.loseFocus();
        store.probes.invalidate();
        signIn.cancelSignIn();
      };
    },
  };
}
