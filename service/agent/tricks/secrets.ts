import { ask, type AskBlock, say, type Turn } from "../steps.ts";
import type { Trick } from "../trick.ts";

const askSecret = (block: Pick<AskBlock, "credential" | "purpose" | "text">) =>
  function* (): Turn {
    const answer = yield ask({ ...block, input: "secret" });
    yield* say(answer ? "Thank you, I'm in." : "All right, I'll do without.");
  };

export const secrets: Trick[] = [
  {
    word: "secret",
    shows: "I ask for a one-time code",
    turn: askSecret({ text: "Enter the code that was sent to your phone", purpose: "otp" }),
  },
  {
    word: "password",
    shows: "I ask for a password",
    turn: askSecret({ text: "Enter the password of the archive", purpose: "password" }),
  },
  {
    word: "key",
    shows: "I ask for an API key",
    turn: askSecret({
      text: "Enter your key for the weather service",
      purpose: "api_key",
      credential: { name: "weather", origin: "https://api.example.com", auth: { type: "bearer" } },
    }),
  },
  {
    word: "login",
    shows: "I ask for your login to a site",
    turn: askSecret({
      text: "Sign in to the library",
      purpose: "password",
      credential: { name: "library", origin: "https://example.com", auth: { type: "login" } },
    }),
  },
];
