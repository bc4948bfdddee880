/** The groups of applications as the router names them. */
export const appGroups = [
  { key: '网络游戏', name: 'guardKid.games', use: 'guardKid.playing', icon: 'controller', color: '#1F62E0' },
  { key: '视频|音乐|直播', name: 'guardKid.videos', use: 'guardKid.watching', icon: 'play-box', color: '#E08A1F' },
  { key: '社交软件', name: 'guardKid.social', use: 'guardKid.chatting', icon: 'forum', color: '#16894E' },
  { key: '支付', name: 'guardKid.payment', use: 'guardKid.paying', icon: 'wallet', color: '#8A4FD0' },
  { key: '应用商店', name: 'guardKid.appStore', use: 'guardKid.shopping', icon: 'shopping', color: '#C2417A' },
] as const;

export const appGroupOf = (key = '') => appGroups.find((group) => group.key === key);
