import { withLoginKey } from '#/services/cloud/appPlatform';
import { type CloudRequest, cloudCall, DEFAULT_PROXY_TIMEOUT, route } from '#/services/cloud/cloudCall';

const read = (path: string) =>
  ({ via: 'nimbo4', method: 'GET', route: withLoginKey(path), wait: DEFAULT_PROXY_TIMEOUT }) as const;

const write = (path: string) => ({ via: 'nimbo4', method: 'POST', route: withLoginKey(path) }) as const;

/** One kind of messages, such as "SCORE". */
export type MessageModule = { id: string; desc: string; content: string; unReadNum: number; readNum: number };

export const getMsgModuleList = cloudCall(
  (accountCode: string): CloudRequest<{ data: MessageModule[] }> =>
    read(route`/appMsg/modulelist?accountCode=${accountCode}`),
);

export type Message = { id: string; title: string; content: string };

/** The messages of one module, in pages when both page values are given. */
export const getMsgModuleInfolist = cloudCall(
  (query: {
    accountCode: string;
    messageType: string;
    page_size?: number;
    page_index?: number;
  }): CloudRequest<{ data: Message[]; totalNum: number }> => {
    const { accountCode, messageType, page_size, page_index } = query;
    return read(
      route`/appMsg/module/infolist?accountCode=${accountCode}&messageType=${messageType}` +
        (page_size && page_index ? route`&page_size=${page_size}&page_index=${page_index}` : ''),
    );
  },
);

export const updateAllMsgReaded = cloudCall((accountCode: string, messageType: string) =>
  write(route`/appMsg/message/flag?accountCode=${accountCode}&messageType=${messageType}`),
);

export const updateSingleMsgReaded = cloudCall((accountCode: string, messageId: string | number) =>
  write(route`/appMsg/message/flag/${messageId}?accountCode=${accountCode}`),
);
