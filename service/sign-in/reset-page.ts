/** Where the mail about a forgotten password leads. It is the server's page: the app has none. */
export const resetPage = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<meta name="color-scheme" content="light dark">
<title>Set a new password</title>
<style>
  main { max-width: 20rem; margin: 15vh auto; font: 1rem/1.4 system-ui, sans-serif }
  input, button { box-sizing: border-box; width: 100%; min-height: 44px; margin-top: .5rem; padding: 0 .75rem; font: inherit }
</style>
<main>
  <h1>Set a new password</h1>
  <form method="post">
    <label>New password <input type="password" autocomplete="new-password" required autofocus></label>
    <button>Save</button>
  </form>
  <p role="status"></p>
  <a href="/sign-in?mode=in" hidden>Sign in</a>
</main>
<script type="module">
  const [form, field, status, link] = document.querySelectorAll("form, input, p, a");
  form.addEventListener("submit", async (event) => {
    event.preventDefault();
    const token = new URLSearchParams(location.search).get("token") ?? "";
    const body = JSON.stringify({ token, newPassword: field.value });
    try {
      const reply = await fetch("/api/auth/reset-password", { method: "POST", body });
      status.textContent = reply.ok ? "Your password is set." : (await reply.json()).message;
      form.hidden = reply.ok;
      link.hidden = !reply.ok;
    } catch {
      status.textContent = "The server could not be reached. Try again.";
    }
  });
</script>
</html>`;
