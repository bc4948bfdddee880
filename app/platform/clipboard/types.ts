export type Clipboard = {
  /** Empty when nothing is there or the user does not let it be read. */
  getString(): Promise<string>;
  setString(text: string): Promise<void>;
};
