import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { Language } = await import("#features/account/language/language-screen.tsx");
  return Language;
});
