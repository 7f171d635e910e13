/** Where a form has a group, that part must also look random: prose has these prefixes too. */
const credentialForms = [
  /(?<![\w-])sk-(?:ant-(?:api\d{2}-)?|or-v1-|proj-)?([\w-]{20,})/g, // OpenAI, Anthropic, OpenRouter
  /\bgh[pousr]_[A-Za-z0-9]{36}/g, // GitHub
  /\bgithub_pat_\w{22}/g,
  /\bxox[abeprs]-[A-Za-z0-9-]{10}/g, // Slack
  /\b(?:AKIA|ASIA)[A-Z0-9]{16}\b/g, // AWS
  /\bAIza[\w-]{35}(?![\w-])/g, // Google
  /\bglpat-[\w-]{20}/g, // GitLab
  /\bhf_[A-Za-z0-9]{30}/g, // Hugging Face
  /\b[sr]k_live_[A-Za-z0-9]{20}/g, // Stripe
  /-----BEGIN [A-Z0-9 ]*PRIVATE KEY-----/g,
  /\bbearer\s+([\w.~+/-]{24,}=*)/gi,
];

function looksRandom(text: string): boolean {
  return /[A-Za-z]/.test(text) && /\d/.test(text) && new Set(text).size > 4;
}

export function looksLikeCredential(text: string): boolean {
  return credentialForms.some((form) =>
    [...text.matchAll(form)].some(([, secret]) => secret === undefined || looksRandom(secret)),
  );
}
