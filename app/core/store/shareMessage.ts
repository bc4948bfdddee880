export type ShareOffer = { networkName: string; shareCode: string; accountName: string };

/**
 * Reads the network that another user shares by a message, or returns null. The brackets are the same in all languages.
 */
export const parseShareMessage = (text: unknown, ownAccount?: string): ShareOffer | null => {
  if (typeof text !== 'string' || text.length > 2000) return null;
  const networkName = /「(.{1,200})」/s.exec(text)?.[1];
  const shareCode = /〔([\w-]{1,100})〕/.exec(text)?.[1];
  const accountName = /‹([^›]{1,200})›/.exec(text)?.[1];
  if (!networkName || !shareCode || !accountName || accountName === ownAccount) return null;
  return { networkName, shareCode, accountName };
};
