/*
 * Turns input from the connection form into changes of the shared store. Single edits pass through
 * `edit`, which writes the form and then clears whatever the change has made stale: the probe, the
 * feedback or both. The probe reads address, key and headers from the store, asks the server for
 * its models and feeds the result back through the same path.
 */
import { modelHeadersInput } from "#contract/models/headers.ts";
import { t } from "#i18n/t.ts";
import { announce } from "#platform/input/announce.ts";
import { hideKeyboard } from "#platform/input/typing.ts";
import {
  compatibleThinkingLevels,
  type ModelConnectionForm,
  savedCompatibleModelIds,
  savedThinkingLevel,
  toggleEnabledModelId,
} from "#shared/models/connection-form.ts";
import { clampCatalogThinkingLevel } from "#shared/models/thinking-levels.ts";
import { NO_FEEDBACK } from "./connection-state.ts";
import type { ConnectionStore } from "./connection-store.ts";

type Field = keyof ModelConnectionForm;

/** With another value in one of these, the server might list other models. */
const probeFields: Field[] = ["baseUrl", "apiKey", "headerRows"];
/** The feedback may have been about one of these. */
const feedbackFields: Field[] = [...probeFields, "accountId", "gatewayId", "maxTokens"];

/**
 * Zero has its own text, which asks for a model name, since there is no row to choose.
 */
function foundText(count: number) {
  if (count === 0) return t("Server found. Enter a model name.");
  return t(count === 1 ? "Found {count} model." : "Found {count} models.", { count });
}

/** What typing, choosing and "Find models" do to the form. */
export function createFormEdits(store: ConnectionStore) {
  const { call, change, probes } = store;
  const form = () => store.read().form;
  const credential = () => store.view()?.credential;

  // A field counts as touched when its key is present in `changed`, even with an equal value. So
  // `{ apiKey }` clears probe and feedback, `{ maxTokens }` the feedback alone.
  function edit(changed: Partial<ModelConnectionForm>): void {
    const touches = (fields: Field[]) => fields.some((field) => field in changed);
    change({ form: { ...form(), ...changed } });
    if (touches(probeFields)) probes.reset();
    if (touches(feedbackFields)) change({ feedback: NO_FEEDBACK });
  }

  // The level saved for this model is clamped to the levels that the form's reasoning setting
  // allows.
  function setModelId(modelId: string): void {
    const saved = savedThinkingLevel(credential(), modelId);
    const levels = compatibleThinkingLevels(form().reasoning);
    edit({ modelId, thinkingLevel: clampCatalogThinkingLevel(saved, levels) });
  }

  async function probeServerModels(): Promise<void> {
    const { baseUrl, apiKey, headerRows } = form();
    if (baseUrl.trim() === "") return;
    hideKeyboard();
    change({ feedback: NO_FEEDBACK });
    await probes.probe({
      baseUrl,
      apiKey,
      request: (server) =>
        call("models/probeOpenAiCompatible", {
          ...server,
          headers: modelHeadersInput(headerRows),
          credentialId: credential()?.id,
        }),
      onSuccess(models) {
        // Reads the form anew, as a name may have been typed during the request. A blank name with
        // models "a" and "b" becomes "a"; " c " becomes "c".
        const modelId = form().modelId.trim() || (models[0] ?? "");
        if (modelId !== form().modelId) setModelId(modelId);
        const notice = foundText(models.length);
        announce(notice);
        // Found models show as rows. Without one, nothing else would say that the server answered.
        if (models.length === 0) change({ feedback: { section: "probe", notice } });
      },
      onError: (failure) => store.fail("probe", failure, t("Could not reach this model server")),
    });
  }

  return {
    edit,
    setModelId,
    probeServerModels,
    // Headers and enabled models belong to an address, so they change with it in one edit.
    setBaseUrl(baseUrl: string): void {
      const enabledModelIds = savedCompatibleModelIds(credential(), baseUrl);
      edit({ baseUrl, headerRows: null, enabledModelIds });
    },
    enableModel: (id: string, on: boolean) =>
      edit({ enabledModelIds: toggleEnabledModelId(form().enabledModelIds, id, on) }),
  };
}
