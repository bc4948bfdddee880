export type AddDeviceHistoryItem = {
  deviceType: string;
  deviceModel: string;
  deviceSn: string;
  deviceMac: string;
  deviceName: string;
};

let history: AddDeviceHistoryItem[] = [];

/** Notes a device that has joined the current network, once. */
export const pushAddDeviceHistoryList = (entry: AddDeviceHistoryItem): void => {
  if (!history.some(({ deviceSn }) => deviceSn === entry.deviceSn)) history.push(entry);
};

export const getAddDeviceHistoryList = () => history;

/** Begins a new list. Callers that hold the old one keep it. */
export const clearAddDeviceHistoryList = (): void => {
  history = [];
};
