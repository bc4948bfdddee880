import { deviceCommand, type Sid, whole } from './deviceCommand';

/** Written as a whole: fields that the user doesn't change are sent back as they were read. */
export type Iptv = {
  enable: '1' | '0';
  /** The serial numbers of the access points that carry IPTV, with a blank between each two. */
  kiv_list: string;
  vlan: string;
  inport: string;
  last_vlan: string;
  last_kiv_list: string;
};

const requestWithText = (key: string) =>
  ({ module: 'iptv', form: 'guarded', expired: key, refused: key, fallback: key }) as const;

/** The whole reply; the settings are its data. */
export const kestroGetIPTV = deviceCommand((sid: Sid, slow?: boolean) => ({
  ...requestWithText('utils.getIptvInfoFail'),
  sid,
  slow,
  method: 'devConfig.get',
  result: whole<Iptv>,
}));

export const kestroSetIPTV = deviceCommand((sid: Sid, settings: Iptv, slow?: boolean) => ({
  ...requestWithText('utils.confIptvFail'),
  sid,
  slow,
  method: 'devConfig.set',
  data: settings,
  result: (data: unknown): { code: number } => ({ code: 0, ...(typeof data === 'object' ? data : {}) }),
}));
