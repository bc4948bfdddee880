export type Position = {
  /**
   * Returns the phone's address, or its coordinates if the address is unknown. Throws if the phone can't be located.
   */
  readPlace(): Promise<string>;
};
