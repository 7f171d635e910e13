/** A phone's header brings its own way back, named in the phone's language. */
export const hasHeaderBack: boolean = true;
