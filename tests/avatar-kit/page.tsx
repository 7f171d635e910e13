/*
 * Renders the avatar components in four labelled regions, by which the tests find them. The stage
 * and the shapes share one poke counter, which the output element shows. The stage sits in a
 * Profiler that leaves a performance mark at each of its commits, so that a test can tell motion
 * from rendering.
 */
import { Profiler, type ReactNode, useState } from "react";
import { createRoot } from "react-dom/client";
import {
  BOT_CHARACTERS,
  BotCharacter,
  ORGANIC_SHAPES,
  OrganicBotAvatar,
  OrganicBotStage,
  OrganicClusterAvatar,
  withOrganicShape,
} from "#features/avatars/web-client/index.ts";
import { BOT_AVATAR_COLORS } from "#shared/avatars/bot-colors.ts";

/**
 * Shifted by one and wrapped: index 0 takes the second color, and the last color's index comes
 * round to the first.
 */
const colorAt = (index: number) => BOT_AVATAR_COLORS[(index + 1) % BOT_AVATAR_COLORS.length]!;
const members = ORGANIC_SHAPES.map(({ id }, index) => ({
  botId: id,
  color: withOrganicShape(colorAt(index), index),
}));

const Row = ({ name, children }: { name: string; children: ReactNode }) => (
  <section aria-label={name} style={{ display: "flex", flexWrap: "wrap", alignItems: "center" }}>
    {children}
  </section>
);

/** The kit as a web client would use it. */
function Page() {
  // One string carries both color and shape, so the Pumpkin button changes the two in a single
  // update.
  const [value, setValue] = useState("#0af::shape_0");
  const [pokes, setPokes] = useState(0);
  const poke = () => setPokes(pokes + 1);
  return (
    <>
      <Row name="Stage">
        <Profiler id="stage" onRender={() => performance.mark("stage rendered")}>
          <OrganicBotStage color={value} onPoke={poke} />
        </Profiler>
      </Row>
      <button onClick={() => setValue("#FF7A00::shape_7")}>Pumpkin</button>
      <output>{pokes} pokes</output>
      <Row name="Characters">
        {BOT_CHARACTERS.map((character, index) => (
          <BotCharacter
            key={character.id}
            character={character}
            color={colorAt(index)}
            size={120}
            phase={index}
          />
        ))}
      </Row>
      <Row name="Shapes">
        {members.map(({ botId, color }, index) => (
          <OrganicBotAvatar
            key={botId}
            color={color}
            size={90}
            pokeable={index === 0}
            onPoke={poke}
          />
        ))}
      </Row>
      <Row name="Group">
        <OrganicClusterAvatar members={members} size={90} />
      </Row>
    </>
  );
}

createRoot(document.querySelector("#root")!).render(<Page />);
