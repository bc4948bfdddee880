/** Whether a device or client is known to be online. An unknown state counts as offline. */
export const isOnlineNow = (one?: { onlineStatus?: string }): boolean => one?.onlineStatus === 'ON';
