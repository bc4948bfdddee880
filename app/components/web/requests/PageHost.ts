import type { WechatShareMessage } from '../../share/shareToWechat';

/** "headerRightShare" shares the page itself, the others share a message of it. */
type ShareKind = 'headerRightShare' | 'productShare' | 'historyListShare' | 'projectExcelShare';

export type ShareOrder = {
  kind?: ShareKind;
  message?: WechatShareMessage;
  /** Any text but "" and "shareToTimeline" leaves out the moments. */
  shareToType?: string;
};

/** What the screen around a page does for it. */
export type PageHost = {
  /** Sends a message to the page. */
  tell: (message: object) => void;
  /** Covers the page with a text while something is under way; an empty one takes it away. */
  busy: (text: string) => void;
  offerShare: (order: ShareOrder) => void;
  showPictures: (urls: string[], extendParams?: object) => void;
  reload: () => void;
  /**
   * Opens a screen of the application, unless the user has left the page in the meantime. Returns false if this edition
   * has no such screen.
   */
  open: (route: string, params?: object) => boolean;
  /** Takes the header's back button away. */
  hideBack: () => void;
};

/** The fields of a page's message, whose types have to be checked. */
export type Fields = Record<string, unknown>;

export const textOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? `${value}` : '');
