import { settings } from '#/core/settings';
import { comeBack } from '../comeBack';
import { share as shareBySystem } from '../sharing';
import type { Wechat, WechatReply, WechatShareMessage } from './types';

export type * from './types';

const DONE: WechatReply = { errCode: 0, errStr: '' };
const CANCELLED: WechatReply = { errCode: -2, errStr: 'Cancelled' };

/** An answer arrives within this time after the user's return. */
const ANSWER_DELAY_MS = 2000;

const [CHAT, MOMENTS] = [0, 1];

const load = () => import('native-wechat');

/** The user went back, or refused. The library tells the code in its error's text only. */
const isRefusal = (error: unknown) => /\((-2|-4)\)/.test(`${error}`);

/** The library ends the application when it's asked anything before it knows this. */
let registered = '';

/** A picture that can't be fetched, or is too large, must not keep the card. */
const shareCard = async <Card extends object>(
  share: (card: Card & { coverUrl?: string }) => Promise<unknown>,
  card: Card,
  coverUrl: string,
): Promise<WechatReply> => {
  await share({ ...card, coverUrl }).catch(() => share(card));
  return DONE;
};

const send = async (scene: number, message: WechatShareMessage): Promise<WechatReply> => {
  const { type, title = '', description = '', webpageUrl = '', thumbImage = '' } = message;
  const library = await load();
  if (type === 'text') {
    await library.shareText({ text: description, scene });
    return DONE;
  }
  const card = { title, description, webpageUrl, scene };
  if (type === 'news') return shareCard(library.shareWebpage, card, thumbImage);
  if (type === 'miniProgram') {
    const { userName = '', path = '' } = message;
    // The library declares the type under another name than it reads, and fails when the ticket is left out.
    const program = { userName, path, miniProgramType: 0, miniprogramType: 0, withShareTicket: false };
    return shareCard(library.shareMiniProgram, { ...card, ...program }, thumbImage);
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
    const refused = comeBack().then(() => new Promise<null>((resolve) => setTimeout(resolve, ANSWER_DELAY_MS, null)));
    const asked = library.sendAuthRequest({ scope, state }).catch((error) => {
      if (isRefusal(error)) return null;
      throw error;
    });
    const answer = await Promise.race([asked, refused]);
    return answer ? { ...DONE, code: answer.data.code } : CANCELLED;
  },
  shareToTimeline: (message) => send(MOMENTS, message),
  shareToSession: (message) => send(CHAT, message),
};
