// The one entry of the kit with which the service's web client draws bots. Its components need a
// web page, so the app never imports this file: they would come into the phone's bundle.
export { shippedHash as fnv1a32 } from "#shared/avatars/hash.ts";
export { BotCharacter } from "./bot-character.tsx";
export {
  characterAt,
  characterById,
  characterIndexOf,
  characterIndexOfId,
  nextCharacter,
  resolveCharacter,
  withCharacter,
} from "./character-choice.ts";
export { CHARACTER_LOOK, characterPaint } from "./character-look.ts";
export { BOT_CHARACTER_COUNT, BOT_CHARACTERS, type Character, MOUTHS } from "./characters.ts";
export { resolveOrganicAvatar } from "./organic-avatar.ts";
export { OrganicBotAvatar, OrganicClusterAvatar } from "./organic-bot-avatar.tsx";
export { OrganicBotStage } from "./organic-bot-stage.tsx";
export { buildOrganicEyePath } from "./organic-eye.ts";
export { OrganicMotion } from "./organic-motion.ts";
export { ORGANIC_SHAPE_PATHS, ORGANIC_SHAPES, ORGANIC_STEM_PATH } from "./organic-shapes.ts";
export {
  DEFAULT_ORGANIC_COLOR,
  DEFAULT_ORGANIC_SHAPE_INDEX,
  ORGANIC_SHAPE_COUNT,
  organicEyeColor,
  parseOrganicShapeIndex,
  withOrganicShape,
} from "../library/organic-value.ts";
export { organicShapeToBezierPath } from "./outline.ts";
