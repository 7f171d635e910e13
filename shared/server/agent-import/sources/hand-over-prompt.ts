/** What a user sends to their old assistant. `parseAgentDocument` reads the answer. */
export const AGENT_IMPORT_PROMPT = `I am moving you to a new assistant app. Write down everything that the new assistant needs to carry on where you leave off, as one Markdown document in exactly this layout:

# Name
Your name, on one line.

# Instructions
How you work: your role, personality, tone, rules and standing instructions. Write them as instructions to yourself.

# Memory
Everything you know or remember about me and my work: facts, preferences, people, projects and ongoing tasks. Start each topic with a "## " heading.

# Skills
Your repeatable procedures. Put each under a "## skill-name" heading (lower-case words joined with hyphens), then one line saying when to use it, then the steps.

Rules:
- Use only these four "# " headings, in this order. Leave a section empty when there is nothing for it.
- Be complete and specific. Keep the details rather than summarising them away.
- Never include passwords, API keys, tokens or other secrets.
- Reply with the whole document in one code block, opened by \`\`\`\`markdown and closed by \`\`\`\`, or as a downloadable .md file.
`;
