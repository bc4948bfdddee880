/** The contents of a message that invites to another user's video room. */
export type TvInvitation = { videoId: string; deviceSn: string; accountId: string };

const MARK = '简畅网络';

/**
 * Reads "@video id@serial number#…简畅网络…#account id#" out of a message. Each part is as long as possible, so the marks are
 * searched from the end. That is fast even in a long text.
 */
export const parseTVPassword = (text: string | null | undefined): TvInvitation | null => {
  if (!text) return null;
  const before = (mark: string, limit: number) => (limit < 0 ? -1 : text.lastIndexOf(mark, limit));
  const end = text.lastIndexOf('#');
  const account = before('#', end - 2);
  const mark = before(MARK, account - 1 - MARK.length);
  const serial = before('#', mark - 2);
  const second = before('@', serial - 2);
  const first = text.indexOf('@');
  if (second < 0 || first > second - 2) return null;
  return {
    videoId: text.slice(first + 1, second),
    deviceSn: text.slice(second + 1, serial),
    accountId: text.slice(account + 1, end),
  };
};

/** Returns the message that invites to a video room. `text`: words for its reader. */
export const makeTVPassword = ({ videoId, deviceSn, accountId }: TvInvitation, text: string): string =>
  `@${videoId}@${deviceSn}#【${MARK}】${text}#${accountId}#`;
