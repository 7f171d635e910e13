/** Call in the course of a press after which the device is to speak or sound, perhaps much later. */
export const allowSpeech = (): void => {}; // phones ask for no press
