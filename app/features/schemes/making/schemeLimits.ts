import { I18n } from '#/core/text/I18n';
import { MAX_COUNT } from '../maxCount';
import { schemeEdition } from './schemeEdition';
import type { GatewayForm, RoomCondition } from './schemeRecords';
import { VILLA } from './schemeScenes';
import { schemeText } from './schemeTexts';

export const MAX_LINE_MBPS = 1000;

/** The numbers in the form for a kind of room, with the keys of their names. */
export const roomCounts = { number: 'roomCount', staNumber: 'peoplePerRoom', portNumber: 'socketsPerRoom' } as const;

export type RoomCount = keyof typeof roomCounts;

/** Returns what is wrong with the numbers of a kind of room, or an empty text. */
export const roomRefusal = (room: RoomCondition): string => {
  const { name, number, staNumber } = room;
  if (!number) return schemeText('roomsMissing', { name });
  if (!staNumber) return schemeText('roomPeopleMissing', { name });
  const field = (Object.keys(roomCounts) as RoomCount[]).find((count) => Number(room[count]) > MAX_COUNT);
  if (!field) return '';
  return I18n.t('makeSchemes.countTooLarge', { name, field: schemeText(roomCounts[field]), most: MAX_COUNT });
};

/** Returns why the application can't plan this gateway, or an empty text if it can. */
export const beyondGateways = (sceneType: string, { bandwidth, staNumber }: GatewayForm): string => {
  const { villaBandwidth } = schemeEdition();
  const isVilla = sceneType === VILLA;
  const words = (key: string) => I18n.t(`makeSchemes.${key}`, { most: villaBandwidth });
  if (bandwidth > MAX_LINE_MBPS) return words('makeTips1');
  if (isVilla && bandwidth > villaBandwidth) return words('makeTips2');
  if (staNumber > 1200) return words('makeTips3');
  return isVilla && staNumber > 60 ? words('makeTips4') : '';
};
