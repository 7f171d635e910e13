/** Plays a remote desktop: one window, whose contents the server keeps. It speaks to the app as a real one does. */
export const desktopPage = (mode: "view" | "control", trouble?: string) => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Desktop</title>
<style>
  * { box-sizing: border-box }
  body { display: flex; flex-direction: column; height: 100vh; margin: 0; font: 15px/1.4 system-ui, sans-serif; color: #1c1c1e; background: linear-gradient(150deg, #27476e, #6a4c93) }
  header { display: flex; justify-content: space-between; padding: 4px 16px; font-size: 13px; color: #fff; background: #1b2a44 }
  main { flex: 1; display: flex; flex-direction: column; width: min(88%, 640px); min-height: 0; max-height: 420px; margin: 20px auto; overflow: hidden; border-radius: 10px; background: #fff; box-shadow: 0 12px 32px #0006 }
  h1 { margin: 0; padding: 8px 14px; font-size: 13px; background: #e9e9ee }
  textarea { flex: 1; min-height: 0; padding: 12px 14px; border: 0; outline: 0; font: 16px/1.4 ui-monospace, monospace; resize: none }
  label { display: flex; align-items: center; gap: 10px; min-height: 44px; padding: 0 14px; border-top: 1px solid #e9e9ee }
  input { width: 20px; height: 20px; margin: 0 }
</style>
<header><output aria-label="Last key"></output><time></time></header>
<main inert>
  <h1>Notes</h1>
  <textarea aria-label="Notes" placeholder="Take control and type here" spellcheck="false"></textarea>
  <label><input type="checkbox"> I am human</label>
</main>
<script>
  const mode = "${mode}";
  const isSilent = ${trouble === "silent"};
  const drops = ${trouble === "disconnected"};
  const [lastKey, clock, main, notes, human] = document.querySelectorAll("output, time, main, textarea, input");
  const connectionId = new URLSearchParams(location.hash.slice(1)).get("tovelaConnection");
  let state;
  let queue = Promise.resolve();

  function report(next) {
    if (next === state || isSilent) return;
    state = next;
    main.inert = mode !== "control" || state !== "connected";
    const text = JSON.stringify({ tovelaScreen: state, ...(connectionId && { connectionId, mode }) });
    if (window.ReactNativeWebView) ReactNativeWebView.postMessage(text);
    else parent.postMessage(text, "*");
  }

  // Under control this page writes the desktop; before that, and for viewers, it reads it.
  async function exchange() {
    if (state === "failed" || state === "disconnected") return;
    const body = JSON.stringify({ notes: notes.value, isHuman: human.checked });
    const writes = !main.inert;
    try {
      const reply = await fetch("desktop", writes ? { method: "POST", body } : {});
      if (!reply.ok) throw new Error("Refused");
      const desktop = await reply.json();
      if (!writes) [notes.value, human.checked] = [desktop.notes, desktop.isHuman];
      clock.textContent = new Date().toLocaleTimeString();
      report("connected");
      if (drops) report("disconnected");
    } catch {
      report(state === "connected" ? "disconnected" : "failed");
    }
  }
  const sync = () => (queue = queue.then(exchange));
  const keepSyncing = () => sync().then(() => setTimeout(keepSyncing, 1000));

  function type(text) {
    notes.setRangeText(text, notes.selectionStart, notes.selectionEnd, "end");
  }
  const before = () => [...notes.value.slice(0, notes.selectionStart)];
  const moveTo = (place) => notes.setSelectionRange(place, place);
  function erase(count) {
    const isSelected = notes.selectionStart !== notes.selectionEnd;
    const kept = before().slice(0, Math.max(0, before().length - count + isSelected));
    notes.setRangeText("", kept.join("").length, notes.selectionEnd, "end");
  }
  const keys = {
    Return: () => type("\\n"),
    Tab: () => type("\\t"),
    Backspace: () => erase(1),
    ArrowLeft: () => moveTo(before().slice(0, -1).join("").length),
    ArrowRight: () => moveTo(notes.selectionEnd + ([...notes.value.slice(notes.selectionEnd)][0]?.length ?? 0)),
    ArrowUp: () => moveTo(0),
    ArrowDown: () => moveTo(notes.value.length),
  };

  window.tovelaComputerKeyboard = {
    run({ type: kind, text, name, count, control }) {
      if (main.inert) return;
      if (kind === "text") type(text);
      else if (kind === "backspace") erase(count);
      else if (kind === "key") keys[name]?.();
      else if (text === "a") notes.setSelectionRange(0, notes.value.length);
      lastKey.textContent = name || control ? (control ? "Ctrl+" : "") + (name ?? text) : "";
      sync();
    },
  };
  main.addEventListener("input", sync);
  // Where the app brings the keys, a touch must not bring up a second keyboard.
  notes.addEventListener("pointerdown", () => {
    if (window.__tovelaNativeKeys) notes.inputMode = "none";
  });
  report("connecting");
  keepSyncing();
</script>
</html>`;
