import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

/** `title`: the cloud's name for the kind of messages. */
type MessageList = { title?: string; messageType?: string } | undefined;

declare module '#/core/navigation' {
  interface Routes {
    /** The kinds of messages that the account has. */
    MsgLargeClassList: undefined;
    /** The messages of one kind. */
    MsgSubClassList: { title?: string; messageType: string };
    /** The alarms of the user's own networks. */
    DiagnosisInfoListAll: undefined;
    /** The notices of the current network. */
    ExampleNoticeCenter: undefined;
    /** Money that was paid back; `createTime` is the amount. */
    BossIsLucky: { warnTypeDesc?: string; warnLog?: string; createTime?: string | number };
    UserBind: MessageList;
    SystemNotice: MessageList;
  }
}

export const messageCenterRoutes = {
  default: {
    default: {
      MsgLargeClassList: { screen: lazyScreen(() => import('./centre/MsgLargeClassList')) },
      MsgSubClassList: { screen: lazyScreen(() => import('./centre/MsgSubClassList')) },
      DiagnosisInfoListAll: { screen: lazyScreen(() => import('./centre/DiagnosisInfoListAll')) },
      ExampleNoticeCenter: { screen: lazyScreen(() => import('./ExampleNoticeCenter')) },
      BossIsLucky: { screen: lazyScreen(() => import('./centre/BossIsLucky')) },
      UserBind: { screen: lazyScreen(() => import('./centre/UserBind')) },
      SystemNotice: { screen: lazyScreen(() => import('./centre/SystemNotice')) },
    },
  },
} satisfies ModuleScreenMap;
