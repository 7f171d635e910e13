/** Headers on this platform are the stack's own and need no options to fit in. */
export const floatingHeaderOptions = () => ({});

export const glassHeaderOptions = (title: string) => ({ title });
