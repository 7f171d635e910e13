export const hasHeaderSearch: boolean = false;
