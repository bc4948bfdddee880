/** Keeps the screen on until what it gives is called. A phone that goes to sleep measures nothing. */
export type KeepAwake = () => () => void;
