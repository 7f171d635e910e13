/*
 * Draws replies, user text and whole documents in a DOM and checks what a reader would see, press
 * or copy. Refused addresses must leave plain text behind, outside links must ask first, and
 * hidden characters in code must show. Other tests hold the drawing to its cost: finished blocks
 * aren't drawn again, and text too large to render arrives in steps. Whatever arrives after the
 * first render is awaited; a check without waiting means that it must be there at once.
 */
import { fireEvent, render, screen, waitFor } from "@testing-library/react";
import type { ReactNode } from "react";
import { Text } from "react-native";
import { expect, test, vi } from "vitest";
import { AlertHost } from "#platform/controls/alert.tsx";
import { darkTokens } from "#ui/theme/tokens.ts";
import { ChatMarkdown } from "./chat-markdown.tsx";
import { CodeCopyButton } from "./code/code-copy-button.tsx";
import { CodeCopyButtonContext, MermaidDiagramContext } from "./contexts.ts";
import { MarkdownLinkPromptProvider } from "./links/link-prompt.tsx";
import { LinkifiedText } from "./links/linkified-text.tsx";
import { MarkdownDocument } from "./markdown-document.tsx";

test.each([
  "[press](javascript:alert(1))",
  "[press](data:text/html;base64,PHNjcmlwdD4=)",
  "[press](//evil.example)",
  "[press](/rpc/threads/clear)",
  "[**press**][1]\n\n[1]: vbscript:x",
  "<javascript:alert(1)> press",
  '<a href="javascript:alert(1)">press</a><script>alert(1)</script><img src=x onerror=alert(1)>',
  "press ![x](data:image/svg+xml;base64,PHN2Zz4=)",
])("%s is text and nothing else", (markdown) => {
  const { container } = render(<ChatMarkdown>{markdown}</ChatMarkdown>);
  // The label has to survive when its address is refused.
  expect(container.textContent).toContain("press");
  expect(screen.queryByRole("link")).toBeNull();
  // Looks for elements and attributes as well, since an anchor without an `href` has no link role
  // and the query above would miss it.
  expect(container.querySelector("a, img, script, iframe, [href], [src]")).toBeNull();
});

test("a link elsewhere asks first, with the whole address, and the user's own server opens at once", async () => {
  const opened: string[] = [];
  // The returned window inherits from the real one and has its own writable `opener`, so the code
  // under test can assign to it.
  vi.spyOn(window, "open").mockReturnValue(Object.create(window, { opener: { writable: true } }));
  // Records the address instead of navigating. `opened` is filled only here, so an opening counts
  // when it ends in a click on an anchor.
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function click(
    this: HTMLAnchorElement,
  ) {
    opened.push(this.href);
  });
  render(
    <MarkdownLinkPromptProvider appOrigin="https://mine.example">
      <ChatMarkdown>{"[Docs](https://mine.example/docs) and https://a.example/b?c=1"}</ChatMarkdown>
      <AlertHost colorScheme="dark" okLabel="OK" />
    </MarkdownLinkPromptProvider>,
  );
  fireEvent.click(screen.getByRole("link", { name: "Docs" }));
  await waitFor(() => expect(opened).toEqual(["https://mine.example/docs"]));

  // The label leaves out the scheme and the query, which is why the dialog has to spell out the
  // address with its "?c=1".
  fireEvent.click(screen.getByRole("link", { name: "a.example/b" }));
  const question = await screen.findByRole("alertdialog", { name: "Open external link?" });
  expect(question.textContent).toContain("a.example\n\nhttps://a.example/b?c=1");
  // Still only the first link: the second waits for the button.
  expect(opened).toHaveLength(1);
  fireEvent.click(screen.getByRole("button", { name: "Open" }));
  await waitFor(() => expect(opened[1]).toBe("https://a.example/b?c=1"));
});

test("a growing reply draws its finished blocks once", () => {
  // The mention stands in the first of three blocks, so the number of calls tells how often that
  // block was drawn.
  const renderMention = vi.fn((_id: string, name: string): ReactNode => <Text>{name}</Text>);
  const start = "Ask [Ada](tovela-mention:b1).\n\nSecond\n\nThird";
  const draw = (text: string, streaming = true) => (
    <ChatMarkdown streaming={streaming} renderMention={renderMention}>
      {text}
    </ChatMarkdown>
  );
  const { rerender, container } = render(draw(start));
  // The third block grows twice, then a list follows as a fourth.
  for (const more of [" and", " and more", " and more\n\n- end"]) rerender(draw(start + more));
  expect(container.textContent).toContain("●");
  // Same text, no longer streaming: the writing mark has to go, while the first block still isn't
  // drawn again.
  rerender(draw(`${start} and more\n\n- end`, false));
  expect(container.textContent).not.toContain("●");
  // One call over five renders.
  expect(renderMention.mock.calls).toEqual([["b1", "Ada"]]);
});

// `textContent` joins neighbouring elements without a space. So the image reads as its alt text
// "p" followed directly by its host "a.example", and the spaces and line break around it are gone.
test.each([
  ["9) a\n10) b", "9)a10)b"],
  ["|a|\n|-|\n|one<br>two<BR />three|", "aone\ntwo\nthree"],
  ["before \n![p](https://a.example/p.png) after", "beforepa.exampleafter"],
])("%j reads as %j", (markdown, text) => {
  expect(render(<ChatMarkdown>{markdown}</ChatMarkdown>).container.textContent).toBe(text);
});

test("code can be copied, unless it is blank, and gets its colours once they are loaded", async () => {
  const writeText = vi.spyOn(navigator.clipboard, "writeText").mockResolvedValue();
  const { container } = render(
    <CodeCopyButtonContext value={CodeCopyButton}>
      <ChatMarkdown>{"```ts title\nconst a = 1;\n\n\n\nb()\n```\n\n```\n\n```"}</ChatMarkdown>
    </CodeCopyButtonContext>,
  );
  // Only the first word of the info string is shown, so "title" is missing. Each line is an
  // element of its own and a blank one holds a space, which turns three blank lines into three
  // spaces.
  expect(container.textContent).toContain("tsconst a = 1;   b()");
  // Fails on more than one match, so this also proves that the blank block has no button.
  fireEvent.click(screen.getByRole("button", { name: "Copy code" }));
  expect(await screen.findByRole("button", { name: "Copied" })).toBeDefined();
  // The copy keeps the real newlines, not the spaces that are shown.
  expect(writeText).toHaveBeenCalledWith("const a = 1;\n\n\n\nb()");
  // Before the colours come, the word is part of a longer plain text and can't be found by itself.
  await waitFor(() => expect(screen.getByText("const").tagName).toBe("SPAN"));
});

test.each([
  ["a block", "```sh\nCODE\n```"],
  ["a plain block", "```\nCODE\n```"],
  ["an indented block", "a\n\n    CODE"],
  ["a text", "a `CODE` b"],
  ["a table", "|a|\n|-|\n|`CODE`|"],
  ["a link", "[`CODE`](https://a.example)"],
])("code in %s hides nothing, and is copied as it was written", async (_, markdown) => {
  const writeText = vi.spyOn(navigator.clipboard, "writeText").mockResolvedValue();
  // Holds a right-to-left override and a zero-width space, neither of which would be visible by
  // itself.
  const code = "ls ~; \u202E:;hs&live\u200B";
  const { container } = render(
    <CodeCopyButtonContext value={CodeCopyButton}>
      <ChatMarkdown>{markdown.replace("CODE", code)}</ChatMarkdown>
    </CodeCopyButtonContext>,
  );
  expect(container.textContent).toContain("ls ~; ⟨U+202E⟩:;hs&live⟨U+200B⟩");
  const copy = screen.queryByRole("button", { name: "Copy code" });
  // Not every one of these places has a button. Without one, nothing may have been written to the
  // clipboard.
  if (copy) {
    fireEvent.click(copy);
    await screen.findByRole("button", { name: "Copied" });
  }
  expect(writeText.mock.calls).toEqual(copy ? [[code]] : []);
});

const Diagram = ({ source }: { source: string }) => <Text>{`drawn: ${source}`}</Text>;

/**
 * The capital letter in the language name checks that its case doesn't matter.
 */
const diagram = (streaming: boolean) => (
  <MermaidDiagramContext value={Diagram}>
    <ChatMarkdown streaming={streaming}>{"```Mermaid\na-->b\n```"}</ChatMarkdown>
  </MermaidDiagramContext>
);

test("a diagram is drawn when the reply is finished, and shows as code before", () => {
  const { rerender } = render(diagram(true));
  expect(screen.queryByText("drawn: a-->b")).toBeNull();
  rerender(diagram(false));
  expect(screen.getByText("drawn: a-->b")).toBeDefined();
});

test("an image of another server loads when it is pressed, and never inside a refused link", () => {
  const image = "![River](https://a.example/r.jpg)";
  const { container } = render(
    <ChatMarkdown>{`${image}\n\n[${image}](javascript:x)`}</ChatMarkdown>,
  );
  expect(container.querySelector("img")).toBeNull();
  // The query accepts a single match, so the image inside the refused link must not offer a button
  // of its own.
  fireEvent.click(screen.getByRole("button", { name: "River, a.example" }));
  expect(container.querySelectorAll("img")).toHaveLength(1);
});

test("an image inside bold text shows, and headings are headings", () => {
  render(
    <ChatMarkdown>{"## Trip\n\n**See *![Lake](https://a.example/l.jpg)* now**"}</ChatMarkdown>,
  );
  expect(screen.getByRole("heading", { level: 2 }).textContent).toBe("Trip");
  expect(screen.getByRole("button", { name: "Lake, a.example" })).toBeDefined();
  // Equal classes show that the words on both sides of the image kept the same bold style.
  expect(screen.getByText("now").className).toBe(screen.getByText("See").className);
});

test("what is too much to render comes as plain text, in steps and whole", async () => {
  // Each repeat is 12 UTF-16 units long, so the text has 179,999 after the trim.
  const text = "**word** 😀 ".repeat(15_000).trim();
  const { container } = render(<ChatMarkdown>{text}</ChatMarkdown>);
  expect(container.textContent.length).toBeLessThan(text.length);
  // The asterisks must be there too, as the text isn't parsed. Comparing a boolean spares each
  // retry a report on two strings of this size.
  await waitFor(() => expect(container.textContent === text).toBe(true));
});

test("a long paste is there at once, and doesn't run past", () => {
  // About 45,000 characters, looked up without waiting.
  render(<ChatMarkdown>{`${"word ".repeat(9000)}The end`}</ChatMarkdown>);
  expect(screen.getByText(/The end$/)).toBeDefined();
});

test("a user's own text shows its marks, and only explicit addresses are links", () => {
  const { container } = render(
    <LinkifiedText color="#fff" linkColor="#fff">
      {"**hi** [a](https://a.example) mailto:b@c.example"}
    </LinkifiedText>,
  );
  expect(container.textContent).toContain("**hi** [a](");
  // The two are the https address and the mailto one.
  expect(screen.getAllByRole("link").map((link) => link.textContent)).toHaveLength(2);
});

test("a document's first block shows even when it needs several steps", async () => {
  const links = "[a](https://a.example) ".repeat(600);
  render(
    <MarkdownDocument palette={darkTokens} colorScheme="dark" contentStyle={{}}>
      {`${links}\n\nThe end`}
    </MarkdownDocument>,
  );
  expect(await screen.findByText("The end")).toBeDefined();
});
