const MAX_WAITING = 20;

type CapturedError = [error: unknown, operation: string, tags: Readonly<Record<string, string>>];

interface ErrorReporter {
  capture(...captured: CapturedError): void;
}

export interface ClientErrorReporter extends ErrorReporter {
  /** Hands over what has waited. Without a reporter, what waits and what comes is dropped. */
  install(reporter?: ErrorReporter): void;
  /** Forgets what has waited and lets others wait. */
  reset(): void;
}

/** Lets failures wait until it is known who takes them. */
export function createClientErrorReporter(): ClientErrorReporter {
  let reporter: ErrorReporter | undefined;
  let isQueuing = true;
  let waiting: CapturedError[] = [];

  function report(captured: CapturedError) {
    try {
      reporter?.capture(...captured);
    } catch {} // A report that fails must not become the next failure.
  }

  return {
    capture(...captured) {
      if (reporter) report(captured);
      else if (isQueuing && waiting.length < MAX_WAITING) waiting.push(captured);
    },
    install(installed) {
      const before = waiting;
      waiting = [];
      reporter = installed;
      isQueuing = false;
      before.forEach(report);
    },
    reset() {
      waiting = [];
      reporter = undefined;
      isQueuing = true;
    },
  };
}
