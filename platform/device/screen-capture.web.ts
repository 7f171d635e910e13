/** A page can't keep anyone from taking a picture of it. */
export const useNoScreenCapture = (): boolean => true;
