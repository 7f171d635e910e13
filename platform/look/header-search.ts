/** Whether the navigation's header can hold a search field. */
export const hasHeaderSearch: boolean = true;
