import { deviceCommand, type Host, type ModuleFields, type Sid } from './deviceCommand';

/** Forbids applications to a range of clients at certain times. The device names a new policy itself. */
export type AppPolicy = {
  func: 'ca_set_app_policy';
  applist: string[];
  comment: string;
  enable: string;
  /** One range, its ends joined by "-". */
  ip_slots: string[];
  tr_group: string;
  tr_slots: object;
  /** "calendar" for a new policy. */
  time_mode: string;
  policy: string;
  ip_group: string;
  app_group?: string;
  ip_name?: string;
};

const row = { module: 'content_audit', form: 'record' } as const;

export const kestroGetAppBlockRuleList = deviceCommand({
  ...row,
  method: 'devSta.get',
  data: { func: 'ca_get_app_policy' } satisfies ModuleFields,
});

/** The applications that the gateway can recognise. */
export const kestroGetSupportBlockAppTree = deviceCommand({
  ...row,
  slow: true,
  method: 'devSta.get',
  data: { func: 'app_idy_get_app_tree' } satisfies ModuleFields,
});

export const kestroSetAppBlockRule = deviceCommand((host: Host, sid: Sid, policy: AppPolicy, slow?: boolean) => ({
  ...row,
  host,
  sid,
  slow,
  method: 'devSta.set',
  data: policy,
  once: !policy.policy,
}));

export const kestroDelAppBlockRule = deviceCommand((host: Host, sid: Sid, names: string[], slow?: boolean) => ({
  ...row,
  host,
  sid,
  slow,
  method: 'devSta.set',
  data: { func: 'ca_del_app_policy', names } satisfies ModuleFields,
}));
