/** Goes onto a menu that is drawn by the app: in a browser, the arrow keys then move through it. */
export const menuKeys: object = {};
