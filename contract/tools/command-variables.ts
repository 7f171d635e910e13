/** A credential of type "command" is seen by commands as an environment variable. */

export const AGENT_SECRET_NAME_PATTERN = /^[A-Z_][A-Z0-9_]{0,63}$/;

/** These steer the shell, the programs that it starts or how they trust a server. */
export const RESERVED_COMMAND_VARIABLES: readonly string[] = `
  PATH HOME USER LOGNAME SHELL PWD OLDPWD TERM IFS ENV BASH_ENV BASHOPTS SHELLOPTS CDPATH
  GLOBIGNORE PROMPT_COMMAND PS4 TMPDIR DISPLAY XAUTHORITY SSH_AUTH_SOCK NODE_OPTIONS NODE_PATH
  PYTHONPATH PYTHONHOME PYTHONSTARTUP PERL5LIB PERL5OPT RUBYOPT JAVA_TOOL_OPTIONS
  JDK_JAVA_OPTIONS HTTP_PROXY HTTPS_PROXY ALL_PROXY NO_PROXY SSL_CERT_FILE SSL_CERT_DIR
  SSLKEYLOGFILE REQUESTS_CA_BUNDLE CURL_CA_BUNDLE NODE_EXTRA_CA_CERTS
  NODE_TLS_REJECT_UNAUTHORIZED GIT_SSL_CAINFO GIT_SSL_NO_VERIFY OPENSSL_CONF OPENSSL_ENGINES
  OPENSSL_MODULES GIT_SSH GIT_SSH_COMMAND GIT_ASKPASS GIT_PROXY_COMMAND GIT_EXTERNAL_DIFF
  GIT_PAGER GIT_EDITOR GIT_EXEC_PATH GIT_TEMPLATE_DIR GCONV_PATH SSH_ASKPASS SSH_ASKPASS_REQUIRE
`
  .trim()
  .split(/\s+/);

/**
 * Matched against the start of the finished variable name, so the credential "npm-config-registry"
 * is reserved as "NPM_CONFIG_REGISTRY".
 */
export const RESERVED_COMMAND_VARIABLE_PREFIXES: readonly string[] = [
  "LD_",
  "DYLD_",
  "TOVELA_",
  "GIT_CONFIG_",
  "NPM_CONFIG_",
];

/**
 * "my-token" becomes "MY_TOKEN", and so does "my_token": different credentials can end up with the
 * same variable. Other characters stay, so "my.token" gives "MY.TOKEN", which the pattern then
 * refuses.
 */
export function commandVariableName(credentialName: string): string {
  return credentialName.toUpperCase().replaceAll("-", "_");
}

/** Takes a name that `commandVariableName` has made. */
export function commandVariableProblem(variable: string): "invalid" | "reserved" | undefined {
  // The reserved names are in capitals and compared exactly. Refusing small letters first keeps a
  // raw "path" from passing as a name that isn't reserved.
  if (!AGENT_SECRET_NAME_PATTERN.test(variable)) return "invalid";
  const reserved =
    RESERVED_COMMAND_VARIABLES.includes(variable) ||
    RESERVED_COMMAND_VARIABLE_PREFIXES.some((prefix) => variable.startsWith(prefix));
  return reserved ? "reserved" : undefined;
}

/**
 * Undefined means that the name can be used. The message quotes the variable rather than the
 * credential: "path" is reported as "$PATH".
 */
export function commandVariableNameIssue(credentialName: string): string | undefined {
  const variable = commandVariableName(credentialName);
  const problem = commandVariableProblem(variable);
  if (problem === "reserved") {
    return `$${variable} is reserved and cannot be used as a command variable; choose another name`;
  }
  // Without a problem this passes on undefined; otherwise only "invalid" is left here.
  return problem && `$${variable} is not a valid environment variable name`;
}
