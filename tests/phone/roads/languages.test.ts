import { test } from "vitest";
import { switchOn } from "../phone.ts";

test("a phone set to Hong Kong's Chinese starts in Traditional Chinese, without a network", async () => {
  const phone = switchOn({ language: "zh-Hant-HK", isOffline: true });
  await phone.sees(/^(登入|註冊) Velmorix/);
});
