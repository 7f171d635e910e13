/** A reply with every kind of block, as tests and the eye need it. */
export const sampleReply = `# Trip to Lisbon

Three days, **two people**, and a budget of _about_ 900 €. Here is what I'd do:
the weather looks \`good\`, and ~~Monday~~ Tuesday is cheaper.

## Plan
1. **Book the flight** on https://www.example.com/flights/lisbon?from=ber
2. Reserve the [small hotel](https://hotel.example.org/rooms) near the river
   - breakfast is included
   - ask for a room
     at the back
3. Write to [the host](mailto:host@example.org)

- [x] Passport
- [ ] Travel insurance
- Adapter

### What it costs

| Item | Who pays | Price | Notes that need a little more room than the others |
|:-----|:--------:|------:|------|
| Flight | Ada | 240 € | Hand luggage only, *no* refund |
| Hotel | Grace | 420 € | Three nights |

> The museum is **closed** on Mondays.
>
> Go early: the queue is long.

---

\`\`\`ts
// What is left of the budget
export const left = (budget: number, costs: number[]) =>
  costs.reduce((rest, cost) => rest - cost, budget);

console.log(\`left: \${left(900, [240, 420])}\`);
\`\`\`

    indented code

هذه رسالة قصيرة باللغة العربية مع كلمة English في وسطها.

- عنصر أول
- عنصر ثان

A [bad link](javascript:alert(1)) and ![a photo](https://images.example.net/river.jpg "The river")
***so*** it ends
`;
