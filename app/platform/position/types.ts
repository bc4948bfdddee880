export type Position = {
  /** Where the phone is: the address, or the coordinates where it knows none. Fails when it can't tell. */
  readPlace(): Promise<string>;
};
