import { HttpError } from "#client/api/http-error.ts";
import { type ApiRequestContext, captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { clearChat, updateBot } from "#client/chats/chat-operations.ts";
import { writeBotExport } from "#client/saved/bot-exports.ts";
import type { Bot, InstructionVersion } from "#contract/bots/bot.ts";
import { COMPUTER_LIFECYCLE_TIMEOUT_MS } from "#features/computer/computer-times.ts";
import { useI18n } from "#i18n/t.ts";
import { askAlert } from "#platform/controls/alert.tsx";
import { shareFile } from "#platform/device/share.ts";
import { leaveScreen } from "#ui/frame/leave-screen.ts";
import { useSavedForm } from "#ui/saving/use-saved-form.ts";
import { confirmDestructive } from "#ui/settings/confirm-destructive.ts";
import { type ModelData, resolvedModelKey } from "./bot-model.ts";
import { useInstantSettings } from "./use-instant-settings.ts";
import { changesOf, type WorkingCopy, workingCopyOf } from "./working-copy.ts";

export type BotSettings = ReturnType<typeof useBotSettings>;

interface Form {
  bot: Bot;
  /** Only what the person has touched, so that an answer's other fields never look like edits. */
  edits: Partial<WorkingCopy>;
}

/** The state of the form. It starts from `loaded` and follows the server's answers from there. */
export function useBotSettings(loaded: Bot, models: ModelData | undefined) {
  const { t } = useI18n();
  const form = useSavedForm<Form>(
    `bot ${loaded.id}`,
    { bot: loaded, edits: {} },
    {
      resume: ({ bot: { instructions }, edits }) => ({
        // Edited instructions stay with those that they began from: the server then notices a change.
        bot: edits.instructions === undefined ? loaded : { ...loaded, instructions },
        edits,
      }),
    },
  );
  const { fields, change, isSaving, isBusy } = form;
  const { bot, edits } = fields;
  const setBot = (changes: Partial<Bot>) =>
    change({ bot: { ...form.read().fields.bot, ...changes } });
  const instant = useInstantSettings(loaded, form);

  const botId = bot.id;
  const stored = workingCopyOf(bot);
  const copy = { ...stored, ...edits };
  const currentKey = resolvedModelKey(copy.modelKey, models);
  const changes = changesOf(copy, bot, models);
  const hasChanges = Object.keys(changes).length > 0;
  const hasOtherComputer = copy.computerMode !== bot.computerMode;

  /** A save closes the screen, which would drop whatever was changed while it ran. */
  function edit(changed: Partial<WorkingCopy>) {
    const { fields: last, isSaving: isLocked } = form.read();
    if (!isLocked) change({ edits: { ...last.edits, ...changed } });
  }

  function selectModel(modelKey: string) {
    if (modelKey !== currentKey) edit({ modelKey, thinkingLevel: "" });
  }

  /**
   * The server refuses instructions that were changed elsewhere meanwhile. The person reads that
   * once; their next try starts from the server's text, or it would be refused for ever.
   */
  async function catchUpAfter(failure: unknown, requestContext?: ApiRequestContext) {
    if (!(failure instanceof HttpError) || ![400, 409].includes(failure.status)) return undefined;
    const now = await rpc("bots/get", { botId }, { requestContext }).catch(() => undefined);
    if (!now) return undefined;
    const { instructions, instructionHistory } = now;
    setBot({ instructions, instructionHistory });
    return now;
  }

  async function send() {
    // A change of computer can take minutes, in which the person may select another space.
    const requestContext = await captureApiRequestContext();
    if (hasOtherComputer) {
      const mode = copy.computerMode;
      const options = { requestContext, timeoutMs: COMPUTER_LIFECYCLE_TIMEOUT_MS };
      await rpc("bots/setComputer", { botId, mode }, options);
      setBot({ computerMode: mode });
    }
    if (hasChanges) {
      const answer = await updateBot(bot, changes, { requestContext }).catch(
        async (failure: unknown) => {
          if (changes.instructions === undefined) throw failure;
          const now = await catchUpAfter(failure, requestContext);
          // An earlier try has stored it all, and only its answer got lost.
          if (now && Object.keys(changesOf(copy, now, models)).length === 0) return now;
          if (!now || now.instructions === stored.instructions) throw failure;
          throw new Error(
            t(
              "The instructions were changed elsewhere meanwhile. Save again to replace them with yours.",
            ),
            { cause: failure },
          );
        },
      );
      setBot(answer);
      change({ edits: {} });
    }
    await Promise.all(Object.values(instant).map(({ flush }) => flush()));
  }

  const save = () =>
    form.save(
      async (hasFocus) => {
        await send();
        if (hasFocus()) leaveScreen();
      },
      { fallback: t("Could not save bot") },
    );

  async function restore({ id: versionId, instructions }: InstructionVersion) {
    if (isBusy || copy.instructions !== stored.instructions) return;
    const buttons = [{ text: t("Cancel"), style: "cancel" } as const, { text: t("Restore") }];
    if ((await askAlert(t("Restore"), instructions, buttons, { cancelable: true })) !== 1) return;
    const work = async () => {
      // Text that was typed and taken back again must not cover what the server answers.
      const { instructions: _typed, ...others } = form.read().fields.edits;
      change({ edits: others });
      const expectedInstructions = stored.instructions;
      const answer = await rpc("bots/restoreInstructions", {
        botId,
        versionId,
        expectedInstructions,
      }).catch(async (failure: unknown) => {
        await catchUpAfter(failure);
        throw failure;
      });
      setBot(answer);
    };
    await form.run(work, { fallback: t("Could not restore instructions") });
  }

  const exportBot = () =>
    form.run(async (hasFocus) => {
      const manifest = await rpc("export/bot", { botId });
      if (!hasFocus()) return;
      const isShared = await shareFile(writeBotExport(manifest), "application/json");
      if (!isShared) throw new Error(t("Something went wrong. Try again."));
    });

  async function clearConversation() {
    const title = t("Clear conversation");
    if (!(await confirmDestructive({ title, action: title }))) return;
    await form.run(
      async (hasFocus) => {
        await clearChat(botId);
        if (hasFocus()) leaveScreen();
      },
      { fallback: t("Could not clear conversation") },
    );
  }

  return {
    bot,
    copy,
    instant,
    currentKey,
    isDirty: hasChanges || hasOtherComputer,
    /** Empty while the instructions are being edited, since a restore would replace the edit. */
    history: copy.instructions === stored.instructions ? (bot.instructionHistory ?? []) : [],
    isSaving,
    isBusy,
    error: form.error,
    edit,
    selectModel,
    save,
    restore,
    exportBot,
    clearConversation,
  };
}
