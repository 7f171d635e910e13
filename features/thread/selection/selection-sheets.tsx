import type { ThreadSend } from "../send/use-thread-send.ts";
import { QuoteSheet } from "./quote-sheet.tsx";
import { SelectTextSheet } from "./select-text-sheet.tsx";

interface SelectionSheetsProps {
  send: ThreadSend;
  /** Null while "Select text" is closed. */
  selectText: string | null;
  onCloseSelect: () => void;
}

/** The two sheets of a thread in which a stretch of a message is selected. */
export function SelectionSheets({ send, selectText, onCloseSelect }: SelectionSheetsProps) {
  const { quoteTarget, setQuoteTarget, setReplyTarget, setReplyQuote, composerRef } = send;

  function replyTo(quote: string) {
    setReplyTarget(quoteTarget);
    setReplyQuote(quote);
    setQuoteTarget(null);
    composerRef.current?.focus();
  }

  return (
    <>
      <SelectTextSheet text={selectText} onClose={onCloseSelect} />
      {quoteTarget ? (
        <QuoteSheet message={quoteTarget} onCancel={() => setQuoteTarget(null)} onQuote={replyTo} />
      ) : null}
    </>
  );
}
