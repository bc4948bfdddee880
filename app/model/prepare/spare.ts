// Nobody uses these today.

/** The state of a network's page before it is first prepared through the cloud. */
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

/**
 * The state of a network's page before it is first prepared on site. `errInfo`: why the phone doesn't reach the
 * network.
 */
export const INIT_LOCAL_STATE = {
  networkName: '',
  showErrorWifi: false,
  errInfo: {},
  prepared: false,
  isNoConnect: false,
  showToolBox: true,
};
