export type Links = {
  canOpenLink(url: string): Promise<boolean>;
  /** Outside the application: browser, dialler ("tel:"), mail ("mailto:"), store. Rejects when nothing takes it. */
  openLink(url: string): Promise<void>;
};
