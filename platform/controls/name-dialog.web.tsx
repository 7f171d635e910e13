import type { MaterialNameDialogProps } from "./name-dialog.tsx";

export type * from "./name-dialog.tsx";

export const isNameDialogAvailable = (): boolean => false;

export const MaterialNameDialog = (_props: MaterialNameDialogProps) => null;
