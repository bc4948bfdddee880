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

/** Returns whether the user went back or refused. The library gives the code only in the text of its error. */
const isRefusal = (error: unknown) => /\((-2|-4)\)/.test(`${error}`);

/** The registered application id. The library ends the application if it is called without one. */
let registeredId = '';

/** Shares a card, without its picture if that can't be fetched or is too large. */
const shareCard = async <Card extends object>(
  share: (card: Card & { coverUrl?: string }) => Promise<unknown>,
  card: Card,
  coverUrl: string,
): Promise<WechatReply> => {
  await share({ ...card, coverUrl }).catch(() => share(card));
  return DONE;
};

/**
 * Opens WeChat, where the user sends a message: a text, a link, a program or a file. `scene`: whether he sends it to a
 * chat or shows it to all friends.
 */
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
    // The library reads the type under another name than it declares, and fails without `withShareTicket`.
    const program = { userName, path, miniProgramType: 0, miniprogramType: 0, withShareTicket: false };
    return shareCard(library.shareMiniProgram, { ...card, ...program }, thumbImage);
  }
  // Files on the phone are shared by the system's own sheet, which offers WeChat, too.
  const file = message.filePath ?? message.imageUrl;
  if (!file) throw new Error(`WeChat takes no ${type} from here`);
  return (await shareBySystem({ title, file })) ? DONE : CANCELLED;
};

export const wechat: Wechat = {
  registerApp: async (appId) => {
    if (appId && !registeredId) {
      (await load()).registerApp({ appid: appId, universalLink: settings.webPages?.universalLink ?? '' });
      registeredId = appId;
    }
    return registeredId !== '' && registeredId === appId;
  },
  isWXAppInstalled: async () => registeredId !== '' && (await load()).isWechatInstalled(),
  sendAuthRequest: async (scope, state) => {
    const library = await load();
    // A refusal isn't always reported: the user returns, but no answer comes.
    const refusal = comeBack().then(() => new Promise<null>((resolve) => setTimeout(resolve, ANSWER_DELAY_MS, null)));
    const reply = library.sendAuthRequest({ scope, state }).catch((error) => {
      if (isRefusal(error)) return null;
      throw error;
    });
    const answer = await Promise.race([reply, refusal]);
    return answer ? { ...DONE, code: answer.data.code } : CANCELLED;
  },
  shareToTimeline: (message) => send(MOMENTS, message),
  shareToSession: (message) => send(CHAT, message),
};
