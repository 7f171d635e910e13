export const markdownTour = `# A short tour

Plain text with **bold**, *italic*, ~~struck~~ and \`inline code\`. A [link](https://example.com/guide) and a bare one: https://example.com.

## Lists

1. First this
2. Then that
   - with a detail
   - and another

> Simple things should be simple, complex things should be possible.

---

\`\`\`ts
const greet = (name: string) => \`Hello, \${name}!\`;
\`\`\`

| Planet | Moons |
| --- | ---: |
| Earth | 1 |
| Mars | 2 |

مرحبا، هذا نص من اليمين إلى اليسار.`;

export const code = `Here is a function that waits:

\`\`\`ts
/** Resolves after the given time, in milliseconds. */
export async function sleep(duration: number): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, duration));
}
\`\`\`

Call it with \`await sleep(500)\`.`;

export const table = `| City | Country | Population | Area (km²) | Founded | River | Airport | Known for |
| --- | --- | ---: | ---: | ---: | --- | --- | --- |
| Amsterdam | Netherlands | 931,000 | 219 | 1275 | Amstel | AMS | Canals and museums |
| Lisbon | Portugal | 567,000 | 100 | 1147 | Tagus | LIS | Hills, tiles and trams |
| Kyoto | Japan | 1,464,000 | 828 | 794 | Kamo | KIX | Temples and gardens |`;

const paragraph = (number: number) =>
  `### Part ${number}\n\nWork that runs for a while is easier to trust when you can watch it. ` +
  "Each step says what it is about, and what has been written stays where it is. " +
  "You can scroll up and read while the rest arrives, or stop the reply at any time.";

export const longText = Array.from({ length: 24 }, (_, index) => paragraph(index + 1)).join("\n\n");

export const diagram = `This is the road of a message:

\`\`\`mermaid
flowchart LR
  You --> Outbox --> Server --> Bot
  Bot -->|reply| You
\`\`\``;

export const remoteImage = `This picture lies on another site, which learns of you when it is loaded:

![A harbour at dusk](https://example.com/harbour.png)`;

export const packingList = `# Packing list

Three days in **Lisbon**.

- Shoes for the hills
- A light jacket
- The [tram map](https://example.com/trams)
`;

export const expenses = "Day,What,Euros\n1,Tram,6.80\n2,Museum,10.00\n3,Custard tarts,4.50\n";
