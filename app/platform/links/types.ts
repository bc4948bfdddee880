export type Links = {
  canOpenLink(url: string): Promise<boolean>;
  /** Opens a link in a browser, dialler ("tel:"), mail ("mailto:") or store. Rejects if no application can open it. */
  openLink(url: string): Promise<void>;
};
