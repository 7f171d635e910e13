import { openPageStorage, type PageStorage } from "./page-storage.ts";

export const tabStorage: PageStorage = openPageStorage("sessionStorage");
