import { settings } from '#/core/settings';
import { comeBack } from '../comeBack';
import { share as shareBySystem } from '../sharing';
import type { Wechat, WechatReply, WechatShareMessage } from './types';

export type * from './types';

const DONE: WechatReply = { errCode: 0, errStr: '' };
const CANCELLED: WechatReply = { errCode: -2, errStr: 'Cancelled' };

/** In this time after the user's return, in milliseconds, the answer is here. */
const ANSWER_TIME = 2000;

const [CHAT, MOMENTS] = [0, 1];

const load = () => import('native-wechat');

/** The library ends the application when it's asked anything before it knows this. */
let registered = '';

const send = async (scene: number, message: WechatShareMessage): Promise<WechatReply> => {
  const { type, title = '', description = '', webpageUrl = '', thumbImage = '' } = message;
  const library = await load();
  if (type === 'text') {
    await library.shareText({ text: description, scene });
    return DONE;
  }
  if (type === 'news') {
    const card = { title, description, webpageUrl, scene };
    // A picture that can't be fetched, or is too large, must not keep the card.
    await library.shareWebpage({ ...card, coverUrl: thumbImage }).catch(() => library.shareWebpage(card));
    return DONE;
  }
  // What lies on the phone goes by the system's own sheet, on which WeChat stands as well.
  const file = message.filePath ?? message.imageUrl;
  if (!file) throw new Error(`WeChat takes no ${type} from here`);
  return (await shareBySystem({ title, file })) ? DONE : CANCELLED;
};

export const wechat: Wechat = {
  registerApp: async (appId) => {
    if (appId && !registered) {
      (await load()).registerApp({ appid: appId, universalLink: settings.webPages?.universalLink ?? '' });
      registered = appId;
    }
    return registered !== '' && registered === appId;
  },
  isWXAppInstalled: async () => registered !== '' && (await load()).isWechatInstalled(),
  sendAuthRequest: async (scope, state) => {
    const library = await load();
    // A refusal isn't always told: the user is back then, and nothing comes.
    const refused = comeBack().then(() => new Promise<null>((resolve) => setTimeout(resolve, ANSWER_TIME, null)));
    const answer = await Promise.race([library.sendAuthRequest({ scope, state }), refused]);
    return answer ? { ...DONE, code: answer.data.code } : CANCELLED;
  },
  shareToTimeline: (message) => send(MOMENTS, message),
  shareToSession: (message) => send(CHAT, message),
};
