export type AddDeviceHistoryItem = {
  deviceType: string;
  deviceModel: string;
  deviceSn: string;
  deviceMac: string;
  deviceName: string;
};

let history: AddDeviceHistoryItem[] = [];

/** Notes a device that has joined the network at hand, once. */
export const pushAddDeviceHistoryList = (entry: AddDeviceHistoryItem): void => {
  if (!history.some(({ deviceSn }) => deviceSn === entry.deviceSn)) history.push(entry);
};

export const getAddDeviceHistoryList = () => history;

/** Whoever holds the list keeps it. */
export const clearAddDeviceHistoryList = (): void => {
  history = [];
};
