import { escapeAttribute } from "#shared/text/escape-attribute.ts";

/**
 * Neither the sandbox nor its own policy keeps a page from navigating itself, and so from sending
 * what it holds to any address. Only the policy of the page around it does.
 */
export const framedPage = (html: string, label: string, script = ""): string => `<!doctype html>
<meta name="viewport" content="width=device-width, initial-scale=1">
<meta http-equiv="Content-Security-Policy" content="frame-src 'none'">
<iframe sandbox="allow-scripts" title="${escapeAttribute(label)}"
  srcdoc="${escapeAttribute(guarded(html, script))}"
  style="position: fixed; inset: 0; width: 100%; height: 100%; border: 0"></iframe>`;

/** Above the page's policy our scripts run whatever it says, and before any of the page's own. */
function guarded(html: string, script: string) {
  const [doctype = ""] = /^\s*<!doctype html>/i.exec(html) ?? [];
  const afterLoad = script && `addEventListener("load", () => {\n${script}\n});`;
  // Frames in a closed shadow tree of the parser's making could not be found.
  const page = html.slice(doctype.length).replaceAll(/shadowrootmode/gi, "data-shadow");
  return `${doctype}<script>${NO_CALLS}${NO_LINKS}${afterLoad}</script>${page}`;
}

/**
 * No content policy stops WebRTC. A frame in the page would have a fresh `RTCPeerConnection`, so
 * frames go before they can load, out of shadow trees too, and so does every other way to parse a
 * shadow tree. The page may replace any built-in: what runs later uses those that it found here.
 */
const NO_CALLS = `(() => {
  for (const name of Object.getOwnPropertyNames(window)) if (name.includes("RTC")) delete window[name];

  const { apply } = Reflect;
  const Observer = MutationObserver;
  const { observe } = Observer.prototype;
  const { attachShadow, remove, insertAdjacentHTML } = Element.prototype;
  const changes = { __proto__: null, childList: true, subtree: true };
  const watch = (root, { querySelector }) => {
    const removeFrames = () => {
      let frame;
      while ((frame = apply(querySelector, root, ["iframe, frame, object, embed"]))) apply(remove, frame, []);
    };
    apply(observe, new Observer(removeFrames), [root, changes]);
  };
  const fragment = { querySelector: DocumentFragment.prototype.querySelector };
  watch(document, document);
  Element.prototype.attachShadow = function (options) {
    const root = apply(attachShadow, this, [{ ...options, clonable: false }]);
    watch(root, fragment);
    return root;
  };

  for (const owner of [Element.prototype, ShadowRoot.prototype, Document])
    for (const name of Object.getOwnPropertyNames(owner)) if (name.endsWith("HTMLUnsafe")) delete owner[name];
  Document.prototype.write = Document.prototype.writeln = function (...texts) {
    const [element, place] = this.currentScript ? [this.currentScript, "beforebegin"] : [this.body, "beforeend"];
    apply(insertAdjacentHTML, element, [place, texts.join("")]);
  };
})();`;

/** The browser puts its error page in place of a page whose navigation it has refused. */
const NO_LINKS = `addEventListener("click", (event) => {
  const link = event.target.closest?.("a, area");
  if (!link || link.protocol === "javascript:") return;
  event.preventDefault();
  const address = link.getAttribute("href") ?? "";
  if (address.startsWith("#")) document.getElementById(address.slice(1))?.scrollIntoView();
}, true);`;
