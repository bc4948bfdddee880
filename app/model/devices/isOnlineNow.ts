/** Whether a device, or a client, is known to be there. Until somebody has said so it isn't. */
export const isOnlineNow = (one?: { onlineStatus?: string }): boolean => one?.onlineStatus === 'ON';
