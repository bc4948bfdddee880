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
  /** Shares with one application, named by its Android id, or by the share sheet if that isn't possible. */
  shareTo(application: string, content: ShareContent): Promise<boolean>;
};
