import { HomeSession } from "./home-session.tsx";

interface InboxPaneProps {
  onSelectSpace: (spaceId: string) => void;
}

export const InboxPane = ({ onSelectSpace }: InboxPaneProps) => (
  <HomeSession isEmbedded onSelectSpace={onSelectSpace} />
);
