import { isActionSheetAvailable } from "#platform/controls/action-sheet.tsx";
import { type AlertButton, showAlert } from "#platform/controls/alert.tsx";
import { createStore } from "#shared/state/store.ts";
import type { Appearance } from "../theme/tokens.ts";

export interface MessageAction {
  text: string;
  onPress: () => void;
  /** For alerts alone. */
  style?: AlertButton["style"];
}

export interface MessageActionSheetRequest {
  actions: MessageAction[];
  title?: string;
  colorScheme: Appearance;
  /** Makes the list a choice of one; -1 when none is chosen yet. */
  selected?: number;
}

export interface MessageActionSheetOptions extends MessageActionSheetRequest {
  /** For alerts alone: the buttons that close the list, and that show the rest of it. */
  cancel: string;
  more: string;
}

const openSheet = createStore<MessageActionSheetRequest | null>(null);
/** A choice waits until the sheet has left the screen. */
let busy = false;
let hostIsMounted = false;

function setCurrent(request: MessageActionSheetRequest | null) {
  busy = false;
  openSheet.set(request);
}

export const getMessageActionSheet = openSheet.read;

export const subscribeMessageActionSheet = openSheet.subscribe;

export const isMessageActionSheetAvailable = () => isActionSheetAvailable();

export function mountMessageActionSheetHost(): () => void {
  hostIsMounted = true;
  return () => {
    hostIsMounted = false;
    setCurrent(null);
  };
}

/** False without a host to draw it. */
export function showMessageActionSheet(request: MessageActionSheetRequest): boolean {
  if (hostIsMounted) setCurrent(request);
  return hostIsMounted;
}

export const closeMessageActionSheet = () => setCurrent(null);

export function dismissMessageActionSheet(request: MessageActionSheetRequest) {
  if (openSheet.read() === request) setCurrent(null);
}

/** The action runs only if nothing replaced or closed the sheet while it was leaving. */
export async function selectMessageActionSheet(
  request: MessageActionSheetRequest,
  index: number,
  hide: () => Promise<void>,
) {
  const action = request.actions[index];
  if (openSheet.read() !== request || busy || !action) return;
  busy = true;
  try {
    await hide();
  } catch {
    dismissMessageActionSheet(request);
    return;
  }
  if (openSheet.read() !== request) return;
  setCurrent(null);
  action.onPress();
}

export function presentMessageActionSheet({ cancel, more, ...request }: MessageActionSheetOptions) {
  if (isMessageActionSheetAvailable() && showMessageActionSheet(request)) return;
  askByAlerts(request.actions);

  /** An alert has at most three buttons. */
  function askByAlerts(actions: MessageAction[]) {
    const buttons: AlertButton[] =
      actions.length > 3
        ? [...actions.slice(0, 2), { text: more, onPress: () => askByAlerts(actions.slice(2)) }]
        : [...actions];
    if (buttons.length < 3) buttons.push({ text: cancel, style: "cancel" });
    showAlert(request.title ?? "", undefined, buttons, { cancelable: true });
  }
}
