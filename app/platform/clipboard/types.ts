export type Clipboard = {
  /** Returns an empty text if there is none or the user refuses. */
  getString(): Promise<string>;
  setString(text: string): Promise<void>;
};
