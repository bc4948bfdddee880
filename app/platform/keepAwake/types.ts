/** Keeps the screen on until the returned function is called. A sleeping phone stops its work. */
export type KeepAwake = () => () => void;
