import { expect, test } from "vitest";
import { signedIn } from "../app.ts";
import { system } from "../fakes/system.ts";
import { switchOn } from "../phone.ts";

test("a phone set to Arabic restarts the app once, not for ever", async () => {
  const first = switchOn({ language: "ar-EG", isOffline: true });
  await first.until("a restart", () => system.of(first).restarts > 0);
  const second = switchOn(first.kill());
  await second.sees(/^Sign (in|up)/);
  await second.until("the splash screen to go", () => !system.of(second).isSplashShown);
  expect(system.of(second).restarts).toBe(0);
});

test("a single sign-on that comes back to an app that was ended meanwhile starts it as usual", async () => {
  const link = "tovela://sign-in?mode=in&cookie=better-auth.session_token%3Dx";
  const phone = switchOn({ isOffline: true, link });
  await phone.sees("Sign up for Velmorix"); // the link's own screen would be the one for signing in
});

test("a link to the router's list of screens finds nothing", async () => {
  const { phone } = await signedIn();
  await phone.open("/_sitemap");
  await phone.sees("This address leads nowhere.");
});

test("a tapped notification opens its chat once, though Android repeats the tap", async () => {
  const { phone } = await signedIn();
  const request = { identifier: "chat", content: { data: { botId: "gone" } } };
  const again = switchOn({ ...phone.kill(), tapped: { date: 1, request } });
  await again.sees("This chat was deleted.");
  const later = switchOn(again.kill());
  await later.sees(/^Ada/);
  await later.open("/account");
  await later.sees("Language");
  await later.back(); // to what was open before
  await later.sees(/^Ada/);

  const next = switchOn({ ...later.kill(), tapped: { date: 2, request } });
  await next.sees("This chat was deleted.");
});
