import { useRef, useState, useSyncExternalStore } from "react";
import { errorText } from "#client/errors/error-text.ts";
import { currentApiBase, subscribeApiBase } from "#client/session/server.ts";
import { t } from "#i18n/t.ts";
import { CODE_LENGTH } from "../forms/code-digits.ts";
import { forgetAwaitedCode, keepAwaitedCode, readAwaitedCode } from "../frame/awaited-code.ts";
import { initialAuthMode, wantedScreen } from "../frame/sign-in-routes.ts";
import { useLatest } from "../hooks/use-latest.ts";
import { sendSignIn } from "./send-sign-in.ts";
import type { SignInForm, SignInMode } from "./sign-in-form.ts";
import { useSignInOptions } from "./use-sign-in-options.ts";

const emptyForm = {
  name: "",
  email: "",
  password: "",
  inviteCode: "",
  code: "",
  isCodeSent: false,
  isLinkSent: false,
};

/** As it was when the code was sent, if the page has been loaded anew since. */
function awaitedForm(server: string): Partial<SignInForm> {
  const awaited = readAwaitedCode();
  if (awaited?.apiBase !== server) return {};
  const { mode, name, email } = awaited.form;
  return { mode: initialAuthMode(mode), name, email, isCodeSent: true };
}

interface Failure {
  mode: SignInMode;
  text: string;
}

/** One visit to the sign-in screen. `openApp` is called once a session is stored. */
export function useSignIn(initialMode: SignInMode, openApp: () => Promise<void>) {
  const server = useSyncExternalStore(subscribeApiBase, currentApiBase, currentApiBase);
  const { options, hasFailed, retry } = useSignInOptions(server);
  const [form, setForm] = useState<SignInForm>(() => ({
    ...emptyForm,
    mode: initialMode,
    ...awaitedForm(server),
  }));
  const latestForm = useLatest(form);
  const [failure, setFailure] = useState<Failure>();
  const [isBusy, setBusy] = useState(false);
  const isRunning = useRef(false);

  const change = (changed: Partial<SignInForm>) => setForm((last) => ({ ...last, ...changed }));

  // The code and the password belong to the server before this one: no other may learn them.
  const [formServer, setFormServer] = useState(server);
  if (formServer !== server) {
    setFormServer(server);
    change({ isCodeSent: false, code: "", password: "" });
  }

  /** One operation at a time, also when a key and a press come in the same moment. */
  async function run(operation: () => Promise<void>) {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    setFailure(undefined);
    await operation().catch((reason: unknown) => {
      setFailure({ mode: form.mode, text: errorText(reason, t("Could not continue")) });
    });
    isRunning.current = false;
    setBusy(false);
  }

  async function send(sent: SignInForm) {
    const step = options && (await sendSignIn(options, sent));
    if (step === "signed in") await openApp();
    // Who has opened another form or corrected the address meanwhile waits for no such mail.
    const { mode, name, email } = latestForm();
    if (mode !== sent.mode || email !== sent.email) return;
    if (step === "link sent") change({ isLinkSent: true });
    if (step === "code sent" && currentApiBase() === server) {
      change({ isCodeSent: true });
      keepAwaitedCode({ apiBase: server, form: { mode, name, email }, wanted: wantedScreen() });
    }
  }

  return {
    server,
    options,
    haveOptionsFailed: hasFailed,
    retryOptions: retry,
    form,
    /** What was wrong may be right now. */
    edit: (changed: Partial<SignInForm>) => {
      setFailure(undefined);
      change(changed);
    },
    error: failure?.mode === form.mode ? failure.text : undefined,
    isBusy,
    /** Sends the form as it stands. */
    submit: () => run(() => send(form)),
    async submitCode(code = form.code) {
      if (code.length === CODE_LENGTH) await run(() => send({ ...form, code }));
    },
    /** Without the password, which may have been typed while the first code was being sent. */
    async requestNewCode() {
      change({ code: "" }); // and not later: the mail may come, and be typed, before the answer
      await run(() => send({ ...form, password: "", isCodeSent: false }));
    },
    /** A passkey or the single sign-on, which answer whether a session was stored. */
    externalSignIn: (flow: () => Promise<boolean>) =>
      run(async () => {
        if (await flow()) await openApp();
      }),
    /** To another form, without what the last one had to say. */
    openForm: (mode: SignInMode) => {
      setFailure(undefined);
      forgetAwaitedCode();
      change({ mode, isCodeSent: false, isLinkSent: false, code: "" });
    },
  };
}

export type SignIn = ReturnType<typeof useSignIn>;
