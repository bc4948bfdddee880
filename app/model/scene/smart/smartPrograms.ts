import { sceneProgramKeyList } from '../sceneTables';

/** How a scene programme is introduced. Pictures go by their names. */
type ProgramDisplay = {
  progarmImg: string;
  /** Pictures that follow one another. */
  SwiperImg?: string[];
  /** The picture for sharing it. */
  shareImg: string;
  /** Grows whenever the application sets it up in another way. */
  scVersion?: number;
};

/** Programmes with pictures that explain them. */
const explainingPictures: Record<string, string[] | undefined> = {
  guest_ssid: ['VisitorWifi_visitorIsolation'],
  iptv: ['SceneConfig20_QsModalBox2_ovra_iptv'],
  remote_work: ['VpnGuide_vpnguide'],
  cctv: ['NetInfoDetail3_cctv'],
};

/** The group of Internet lines, which is no programme itself. */
const LINES_GROUP = 'smart_wan';

const knownPrograms = new Set<string>([LINES_GROUP, ...Object.values(sceneProgramKeyList).map(({ key }) => key)]);

export const _initSmartProgram = (businessId?: string): ProgramDisplay => {
  if (!businessId || !knownPrograms.has(businessId)) return { progarmImg: '', shareImg: '' };
  const picture = `program_${businessId}`;
  return { progarmImg: picture, SwiperImg: explainingPictures[businessId], shareImg: picture, scVersion: 1 };
};
