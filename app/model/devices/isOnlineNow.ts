/** Whether a device or client is known to be online. An unknown state counts as offline. */
export const isOnlineNow = (item?: { onlineStatus?: string }): boolean => item?.onlineStatus === 'ON';
