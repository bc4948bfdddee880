/*
 * Types the parameters of the notice screens for navigation and maps the same names to the
 * components that show them. The declaration merges into the shared `Routes` interface, so it has
 * no effect at run time, while the map hands `lazyScreen` functions that import a screen's module
 * when called.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

/** `title`: the cloud's name for the kind of messages. */
type MessageList = { title?: string; messageType?: string } | undefined;

declare module '#/core/navigation' {
  interface Routes {
    MsgLargeClassList: undefined;
    /**
     * `messageType` is required here, whereas screens with `MessageList` may be opened without
     * parameters.
     */
    MsgSubClassList: { title?: string; messageType: string };
    DiagnosisInfoListAll: undefined;
    ExampleNoticeCenter: undefined;
    /** Money that was paid back; `createTime` is the amount. */
    BossIsLucky: { warnTypeDesc?: string; warnLog?: string; createTime?: string | number };
    UserBind: MessageList;
    SystemNotice: MessageList;
  }
}

/**
 * The innermost keys repeat the names in `Routes`, so renaming a screen means changing both.
 */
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
