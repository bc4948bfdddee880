/** The contents of a message that invites to another user's video room. */
export type TvInvitation = { videoId: string; deviceSn: string; accountId: string };

const MARK = '简畅网络';

/**
 * Finds an invitation to a video in a message and returns its parts, or null. It has the form "@video id@serial
 * number#…简畅网络…#account id#". Each part has at least one character and is as long as possible, so the marks are
 * searched from the end. That is fast even in a long text.
 */
export const parseTVPassword = (text: string | null | undefined): TvInvitation | null => {
  if (!text) return null;
  const lastIndexBefore = (sign: string, limit: number) => (limit < 0 ? -1 : text.lastIndexOf(sign, limit));
  const accountEnd = text.lastIndexOf('#');
  const accountStart = lastIndexBefore('#', accountEnd - 2);
  const mark = lastIndexBefore(MARK, accountStart - 1 - MARK.length);
  const serialEnd = lastIndexBefore('#', mark - 2);
  const serialStart = lastIndexBefore('@', serialEnd - 2);
  const videoStart = text.indexOf('@');
  if (serialStart < 0 || videoStart > serialStart - 2) return null;
  return {
    videoId: text.slice(videoStart + 1, serialStart),
    deviceSn: text.slice(serialStart + 1, serialEnd),
    accountId: text.slice(accountStart + 1, accountEnd),
  };
};

/** Returns the message that invites to a video room. `text`: words for its reader. */
export const makeTVPassword = ({ videoId, deviceSn, accountId }: TvInvitation, text: string): string =>
  `@${videoId}@${deviceSn}#【${MARK}】${text}#${accountId}#`;
