export type ShareContent = {
  title?: string;
  text?: string;
  url?: string;
  /** A file on the phone. */
  file?: string;
  mime?: string;
};

export type Sharing = {
  /** The phone's share sheet. False when the user closed it, as far as the phone tells. */
  share(content: ShareContent): Promise<boolean>;
  /** Straight to one application, named by its Android id; where that cannot be done, by the share sheet. */
  shareTo(application: string, content: ShareContent): Promise<boolean>;
};
