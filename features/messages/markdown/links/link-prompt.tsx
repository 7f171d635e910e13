import { createContext, type ReactNode, useCallback, useContext, useMemo } from "react";
import { showAlert } from "#platform/controls/alert.tsx";
import { canOpenAddress, openAddress } from "#platform/device/links.ts";
import { markdownLinkRequiresConfirmation, sanitizeMarkdownUrl } from "./addresses.ts";

/** What the question before another site says. */
export interface MarkdownLinkCopy {
  title: string;
  cancel: string;
  open: string;
}

interface LinkPrompt {
  copy: MarkdownLinkCopy;
  appOrigin: string | null;
}

const englishCopy = { title: "Open external link?", cancel: "Cancel", open: "Open" };

const LinkPromptContext = createContext<LinkPrompt>({ copy: englishCopy, appOrigin: null });

export interface MarkdownLinkPromptProviderProps {
  copy?: MarkdownLinkCopy;
  /** The user's own server, whose pages open without a question. */
  appOrigin?: string | null;
  children: ReactNode;
}

export function MarkdownLinkPromptProvider({
  copy = englishCopy,
  appOrigin = null,
  children,
}: MarkdownLinkPromptProviderProps) {
  const prompt = useMemo(() => ({ copy, appOrigin }), [copy, appOrigin]);
  return <LinkPromptContext value={prompt}>{children}</LinkPromptContext>;
}

export const useMarkdownLinkCopy = () => useContext(LinkPromptContext).copy;

export const useMarkdownLinkAppOrigin = () => useContext(LinkPromptContext).appOrigin;

/** What a press on a link does: opens the address, after a question when it leads elsewhere. */
export function useLinkPress(): (address: string) => void {
  const copy = useMarkdownLinkCopy();
  const appOrigin = useMarkdownLinkAppOrigin();
  return useCallback(
    (address) => {
      const accepted = sanitizeMarkdownUrl(address);
      if (!accepted) return;
      const open = () => void openSafeLink(accepted);
      if (markdownLinkRequiresConfirmation(accepted, appOrigin)) {
        const { host, href } = new URL(accepted);
        const where = `${host}\n\n${href}`;
        const cancel = { text: copy.cancel, style: "cancel" as const };
        showAlert(copy.title, where, [cancel, { text: copy.open, onPress: open }], {
          cancelable: true,
        });
      } else {
        open();
      }
    },
    [copy, appOrigin],
  );
}

async function openSafeLink(address: string) {
  try {
    if (await canOpenAddress(address)) await openAddress(address);
  } catch {
    // The device has no program for it after all: the press does nothing.
  }
}
