export const AUTHORIZATION_PATH = "/authorize";

/** `origin` is this server as the caller reaches it. Only a tool server's sign-in has a session. */
export const authorizationAddress = (origin: string, query: { name: string; sessionId?: string }) =>
  `${origin}${AUTHORIZATION_PATH}?${new URLSearchParams(query)}`;

/** Managed deployments have web pages of their own, to which the app leads through this sign-in. */
export const isManagedSignIn = (query: URLSearchParams): boolean =>
  query.get("next")?.startsWith("/app") === true;

/** Stands in for the page at which an outside app or tool server has its users sign in. */
export const authorizationPage = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<meta name="color-scheme" content="light dark">
<title>Sign in</title>
<style>main { max-width: 20rem; margin: 15vh auto; font: 1rem/1.4 system-ui, sans-serif }</style>
<main>
  <h1>Sign in</h1>
  <p>This example server only plays the sign-in, so there is nothing to enter. Go back to Velmorix.</p>
</main>
<script type="module">
  const name = new URLSearchParams(location.search).get("name");
  if (name) document.querySelector("h1").textContent = "Sign in to " + name;
</script>
</html>`;
