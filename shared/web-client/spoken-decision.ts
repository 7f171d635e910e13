const yes = /^(?:yes|yeah|yep|yup|ok|okay|sure|do it|go ahead|approve|confirmed|affirmative)\b/i;
const no = /^(?:no|nope|nah|cancel|stop|don't|do not|reject|deny|negative)\b/i;

/** More words than these are a remark, even when they begin like an answer. */
const MAX_WORDS = 6;

export function spokenDecision(heard: string): "yes" | "no" | undefined {
  const text = heard.trim();
  if (text.split(/\s+/).length > MAX_WORDS) return undefined;
  if (yes.test(text)) return "yes";
  return no.test(text) ? "no" : undefined;
}
