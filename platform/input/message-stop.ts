export interface MessageStop {
  id: string;
  /** The Tab key leads to this one, and the arrow keys from there to the others. */
  isTabStop: boolean;
  openMenu: (event: { nativeEvent: { pageX: number; pageY: number } }) => void;
  /** A mouse has come to the message, or left it. */
  onHover: (isHovered: boolean) => void;
}

/**
 * Goes onto a message. On a page it becomes one stop for the keyboard and for screen readers, and
 * its menu also opens with the right mouse button. Phones have a long press for all of this.
 */
export const messageStop = (_stop: MessageStop): object => ({});
