// Nobody uses these today.

/** What a network's page knows before its first preparation, through the cloud. */
export const INIT_REMOTE_STATE = {
  topoType: 'loading',
  failReason: 'abnormal',
  onlineCount: 0,
  offlineCount: 0,
  networkName: '',
  prepared: false,
  isNoConnect: false,
  showToolBox: true,
};

/** The same on site. `errInfo`: why the phone doesn't reach the network. */
export const INIT_LOCAL_STATE = {
  networkName: '',
  showErrorWifi: false,
  errInfo: {},
  prepared: false,
  isNoConnect: false,
  showToolBox: true,
};
