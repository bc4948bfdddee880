export type Album = {
  /** Puts a picture or film into the phone's photo album; rejects when that fails. */
  saveToAlbum(uri: string): Promise<void>;
};
