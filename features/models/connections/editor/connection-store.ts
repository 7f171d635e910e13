import { router } from "expo-router";
import { createOnce } from "#client/chats/create-once.ts";
import { errorText } from "#client/errors/error-text.ts";
import { showFailure } from "#client/errors/show-failure.ts";
import { noteSession } from "#client/session/note-session.ts";
import { fetchFresh, queryClient, rpcQuery } from "#client/stores/queries.ts";
import type { ModelCredential } from "#contract/models/connections.ts";
import { t } from "#i18n/t.ts";
import { announce } from "#platform/input/announce.ts";
import {
  connectionFormFields,
  connectionFormModelId,
  type ModelConnectionForm,
} from "#shared/models/connection-form.ts";
import { createModelProbe } from "#shared/models/probe.ts";
import { createStore } from "#shared/state/store.ts";
import { createTurns } from "#shared/state/turns.ts";
import { leaveScreen } from "#ui/frame/leave-screen.ts";
import { keepLeftForm, takeLeftForm } from "#ui/saving/use-saved-form.ts";
import {
  ACCOUNT_SETTINGS,
  querySpace,
  settingsKey,
  settingsRpc,
} from "#ui/settings/settings-target.ts";
import type { ModelConnectionRequest } from "./connection-requests.ts";
import {
  type ConnectionState,
  connectionView,
  type FeedbackSection,
  initialConnectionState,
} from "./connection-state.ts";

export type ConnectionStore = ReturnType<typeof createConnectionStore>;

interface LeftForm {
  form: ModelConnectionForm;
  makeConnection: ReturnType<typeof createOnce<ModelCredential>>;
}

/** One connection screen's state, and the steps that a key and a sign-in have in common. */
export function createConnectionStore(request: ModelConnectionRequest) {
  const { provider, target = ACCOUNT_SETTINGS, makeDefault = false } = request;
  const call = settingsRpc(target);
  const store = createStore(initialConnectionState(request));
  const change = (changed: Partial<ConnectionState>) => store.set({ ...store.read(), ...changed });
  const probes = createModelProbe((probe) => change({ probe }));
  const visits = createTurns();
  const isSameSession = noteSession();
  const formName = JSON.stringify([
    "model connection",
    settingsKey(target),
    provider,
    request.credentialId,
    request.baseUrl,
  ]);

  /** Goes with a form that was refused: its next visit may follow an answer that got lost. */
  let makeConnection = createOnce(() => call("models/credentials"));

  /** Sets the form to what the server holds. A typed key stays, and so does a form that was refused. */
  async function load(current?: string) {
    const hasFocus = visits.note();
    const [me, catalog, credentials] = await Promise.all([
      call("me"),
      call("models/list"),
      call("models/credentials"),
    ]);
    if (!hasFocus()) return;
    const { credentialId, form } = store.read();
    const credential = credentials.find(({ id }) => id === credentialId);
    const source = { catalog, provider, credential };
    const modelId = connectionFormModelId({ ...source, defaults: me, current });
    const fields = connectionFormFields({ ...source, modelId, presetBaseUrl: request.baseUrl });
    probes.reset();
    const stored = { ...form, ...fields, modelId, headerRows: null };
    const left = takeLeftForm<LeftForm>(formName);
    if (left) ({ makeConnection } = left);
    const isReturned = left !== undefined;
    change({ me, catalog, credentials, form: left?.form ?? stored, isReturned });
  }

  /** The list of providers has been refreshed already when a change ends after the person left. */
  function refreshProviders() {
    const query = rpcQuery("models/credentials", undefined, querySpace(target));
    fetchFresh(queryClient, query).catch(() => {});
  }

  return {
    read: store.read,
    subscribe: store.subscribe,
    view: () => connectionView(store.read()),
    change,
    call,
    probes,
    load,
    refreshProviders,
    /** Where a new connection becomes the default, if it does. */
    placement: { makeDefault, scope: target.scope },
    /** The function returned says whether the screen has had the focus ever since. */
    noteFocus: visits.note,
    loseFocus: visits.cancel,

    makeConnection: (creation: Parameters<typeof makeConnection>[0]) => makeConnection(creation),

    /** For the next visit, if the person has left. */
    keepForm(hasFocus: () => boolean): void {
      if (hasFocus() || !isSameSession()) return;
      const left: LeftForm = { form: store.read().form, makeConnection };
      keepLeftForm(formName, left);
    },

    /** Who has left the screen is told in an alert. */
    fail(
      section: FeedbackSection,
      failure: unknown,
      fallback: string,
      hasFocus: () => boolean = () => true,
    ): void {
      if (hasFocus()) change({ feedback: { section, error: errorText(failure, fallback) } });
      else if (isSameSession()) showFailure(fallback, failure);
    },

    /** After the server has stored the connection. Only a new key or sign-in has `connected`. */
    async finishConnecting(
      section: FeedbackSection,
      hasFocus: () => boolean,
      connected?: { modelId: string; credentialId: string },
    ): Promise<void> {
      if (!hasFocus()) {
        refreshProviders();
      } else if (request.onConnected && connected?.modelId) {
        const route = await request.onConnected({ provider, ...connected }, hasFocus);
        if (!hasFocus()) return;
        if (route === undefined) leaveScreen();
        else router.replace(route);
      } else {
        await load(store.read().form.modelId);
        if (!hasFocus()) return;
        change({ feedback: { section, notice: t("Saved.") } });
        announce(t("Saved."));
      }
    },
  };
}
