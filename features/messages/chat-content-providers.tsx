import { type ReactNode, useMemo, useSyncExternalStore } from "react";
import { currentApiBase, subscribeApiBase } from "#client/session/server.ts";
import {
  getCachedRemoteImagesEnabled,
  subscribeRemoteImages,
} from "#client/stores/remote-images.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { loadLinkFavicon } from "#ui/icons/link-favicon.ts";
import { LaterDiagram } from "./diagrams/later-diagram.tsx";
import { CodeCopyButton } from "./markdown/code/code-copy-button.tsx";
import { CodeCopyButtonContext, MermaidDiagramContext } from "./markdown/contexts.ts";
import { RemoteImagesContext } from "./markdown/images.ts";
import { LinkFaviconsContext } from "./markdown/links/favicons.ts";
import { MarkdownLinkPromptProvider } from "./markdown/links/link-prompt.tsx";

/** What the texts of chats need to know of the app around them, wherever one is shown. */
export function ChatContentProviders({ children }: { children: ReactNode }) {
  const { t } = useI18n();
  const apiBase = useSyncExternalStore(subscribeApiBase, currentApiBase);
  const loadsImages = useSyncExternalStore(subscribeRemoteImages, getCachedRemoteImagesEnabled);
  const copy = useMemo(
    () => ({ title: t("Open external link?"), cancel: t("Cancel"), open: t("Open") }),
    [t],
  );
  const favicons = useMemo(
    () => ({
      endpoint: apiBase,
      load: (origin: string) => loadLinkFavicon(origin, apiBase),
      globe: (color: string) => <LinkGlobe color={color} />,
    }),
    [apiBase],
  );
  return (
    <MarkdownLinkPromptProvider appOrigin={apiBase} copy={copy}>
      <RemoteImagesContext value={loadsImages}>
        <LinkFaviconsContext value={favicons}>
          <CodeCopyButtonContext value={CodeCopyButton}>
            <MermaidDiagramContext value={LaterDiagram}>{children}</MermaidDiagramContext>
          </CodeCopyButtonContext>
        </LinkFaviconsContext>
      </RemoteImagesContext>
    </MarkdownLinkPromptProvider>
  );
}

/** Stands before a link whose site has no icon. */
const LinkGlobe = ({ color }: { color: string }) => (
  <NativeSymbol ios="globe" android="globe-outline" size={16} color={color} />
);
