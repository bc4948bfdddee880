import { eventCatalogue } from '#/core/telemetry/eventCatalogue';

type Fields = Record<string, unknown>;

/**
 * An event: its key at the analytics service, and a function that makes its attributes from the argument given to the
 * tracker.
 */
export type EventRecord<A = object> = { funcType: string; myFunc: (arg?: A, second?: unknown) => Fields };

/** Tags by which the events and pages of one business flow are found together. */
export const eventRecordType = {
  businessConfigMap: { workId: 'sceneApp', funcId: 'sc-businessMap' },
  smartSceneBasic: { workId: 'sceneApp', funcId: 'sc-smartSceneBasic' },
  vanloStartNet: { workId: 'sceneApp', funcId: 'sc-vanloStartNetScene' },
} as const;

const { plain, withFields, named, valued } = eventCatalogue;

const buildEvents = <K extends string, A>(names: Record<K, string>, attributes: (name: string, arg?: A) => Fields) =>
  Object.fromEntries(
    Object.entries<string>(names).map(([key, name]) => [
      key,
      { funcType: key, myFunc: (arg?: A) => attributes(name, arg) },
    ]),
  ) as Record<K, EventRecord<A>>;

type Valued = typeof valued;
type ValuedKey = { [A in keyof Valued]: keyof Valued[A] }[keyof Valued];

/** Every event that the application tracks. */
export const eventRecords = {
  ...buildEvents(plain, (name, _?: unknown) => ({ name })),
  ...buildEvents(withFields, (name, arg?: object | null) => ({ name, ...arg })),
  ...buildEvents(named, (name, arg?: object | null) => ({ ...arg, name })),
  ...(Object.assign(
    {},
    ...Object.entries<Record<string, string>>(valued).map(([attribute, names]) =>
      buildEvents(names, (name, arg?: unknown) => ({ name, [attribute]: arg })),
    ),
  ) as Record<ValuedKey, EventRecord<unknown>>),
  evSceneCfgAllDevOnline: {
    funcType: 'evSceneCfgAllDevOnline',
    myFunc: (arg?: object | null) => ({ name: '开局设备上线完成', ...arg, ...eventRecordType.vanloStartNet }),
  },
  TimeSearch: {
    funcType: 'TimeSearch',
    myFunc: (interval?: unknown) => ({ name: '搜索网络与设备时间', count: 1, interval }),
  },
  liveStreamRecordEnterProvider: {
    funcType: 'liveStreamRecordEnterProvider',
    myFunc: (videoId?: unknown, deviceSn?: unknown) => ({ name: '进入视频通讯', videoId, deviceSn }),
  },
};

export const evarRecords = {
  evarCreateNetwork: {
    funcType: 'evarCreateNetwork',
    myFunc: (evarCreateNetwork?: unknown) => ({ evarCreateNetwork }),
  },
};
