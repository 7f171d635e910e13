/*
 * Renders a menu of maintenance entries for one computer and runs the chosen one. Each render
 * builds the items from the current status, filters out those not offered and turns the rest into
 * native menu actions. A press comes back as an id, which `choose` receives as an item: it asks
 * the item's question if there is one, checks the status again, runs the request and then lets the
 * parent refresh. `useAction` holds the busy state and the error shown below the button.
 */
import { ActivityIndicator, StyleSheet, View } from "react-native";
import { rpc } from "#client/api/rpc.ts";
import type { ComputerStatus } from "#contract/computers/computer.ts";
import { useI18n } from "#i18n/t.ts";
import { type MenuAction, MenuView } from "#platform/controls/menu.tsx";
import { FormError } from "#ui/controls/form-error.tsx";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useAction } from "#ui/hooks/use-action.ts";
import { useLatest } from "#ui/hooks/use-latest.ts";
import { confirmDestructive } from "#ui/settings/confirm-destructive.ts";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import { computerUpdates } from "../updates/computer-updates.ts";

interface MaintenanceProps {
  botId: string;
  computer: ComputerStatus | null;
  /**
   * Awaited as part of the action, so the menu stays busy until the parent has finished its
   * refresh.
   */
  onChanged: () => Promise<unknown>;
}

interface Item {
  id: "stop" | "recover" | "reset" | "update";
  title: string;
  explanation?: string;
  isOffered: boolean;
  /**
   * Without a question the item runs as soon as it is pressed.
   */
  question?: Parameters<typeof confirmDestructive>[0];
  run: () => Promise<unknown>;
}

/**
 * A bot at work or a computer that is booting blocks every entry. With `busyBotName` "Grace" this
 * is true; with null and the state "running" it is false, as it is without a computer.
 */
const isInUse = (computer: ComputerStatus | null) =>
  Boolean(computer?.busyBotName) || computer?.state === "booting";

/** The menu that stops, recovers, resets or updates a computer. It ends a row that wraps. */
export function ComputerMaintenanceActions({ botId, computer, onChanged }: MaintenanceProps) {
  const { t } = useI18n();
  const { secondary, mutedForeground } = useMobileTokens();
  const appearance = useResolvedAppearance();
  const action = useAction();
  // `choose` keeps the `computer` of the render it was made in, also across its await. This getter
  // gives it the newest status instead.
  const latest = useLatest(computer);
  // Must stay below the hooks, since React needs them to be called in the same order on each
  // render.
  if (!computer) return null;
  const disabled = isInUse(computer) || action.isBusy;

  const items: Item[] = [
    {
      id: "stop",
      title: t("Stop computer"),
      isOffered: computer.state === "running",
      run: () => rpc("computer/stop", { botId }),
    },
    {
      id: "recover",
      title: t("Recover computer"),
      explanation: t("Recreate a computer that is not working."),
      isOffered: true,
      question: {
        title: t("Recover computer?"),
        message: t("Recovery restores the last saved workspace. Unsaved work may be lost."),
        action: t("Recover computer"),
      },
      // Recover and update go through the shared `computerUpdates`, which also feeds the progress
      // pills; stop and reset are plain requests.
      run: () => computerUpdates.start(botId, "recover"),
    },
    {
      id: "reset",
      title: t("Reset computer"),
      explanation: t("Restore the last saved workspace."),
      isOffered: true,
      question: {
        title: t("Reset computer?"),
        message: t("Restore the last saved workspace. Unsaved work on the computer is lost."),
        action: t("Reset"),
      },
      run: () => rpc("computer/reset", { botId }),
    },
    {
      id: "update",
      title: t("Update computer"),
      explanation: t("Save the workspace and install current software."),
      isOffered: computer.canUpdate,
      run: () => computerUpdates.start(botId, "update"),
    },
  ];

  async function choose(item: Item | undefined) {
    // An id that matches no item arrives as undefined and does nothing.
    if (!item || disabled) return;
    if (item.question && !(await confirmDestructive(item.question))) return;
    // While the question stood open, another bot may have begun to work there.
    if (isInUse(latest())) return;
    const fallback =
      item.id === "stop" ? t("Could not stop computer") : t("Could not update computer");
    // `onChanged` is chained to the request, so it runs only after a success, while a failure of
    // either one reaches the action.
    await action.run(() => item.run().then(onChanged), { fallback });
  }

  // An explained entry is nested in an inline section whose title is the explanation. The outer
  // action has no id, so only the inner one can be matched to an item.
  function entryOf({ id, title, explanation }: Item): MenuAction {
    const entry = { id, title, attributes: { destructive: id === "reset", disabled } };
    return explanation ? { title: explanation, displayInline: true, subactions: [entry] } : entry;
  }

  return (
    <>
      <MenuView
        title={t("More computer actions")}
        colorScheme={appearance}
        actions={items.filter(({ isOffered }) => isOffered).map(entryOf)}
        onPressAction={({ nativeEvent }) =>
          void choose(items.find(({ id }) => id === nativeEvent.event))
        }
      >
        <View
          accessible
          accessibilityRole="button"
          accessibilityLabel={t("More computer actions")}
          aria-busy={action.isBusy || undefined}
          tabIndex={0}
          style={[styles.button, { backgroundColor: secondary }]}
        >
          {action.isBusy ? (
            <ActivityIndicator aria-hidden size="small" color={mutedForeground} />
          ) : (
            <NativeSymbol ios="ellipsis" android="ellipsis-horizontal" />
          )}
        </View>
      </MenuView>
      {action.error ? (
        <View style={styles.ownLine}>
          <FormError text={action.error} />
        </View>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  button: {
    width: 44,
    height: 44,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 22,
  },
  ownLine: { width: "100%", alignItems: "flex-end" },
});
