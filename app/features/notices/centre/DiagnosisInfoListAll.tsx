import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { usePages } from '#/core/usePages';
import { getGlobleNotice } from '../registry/accountNotices';
import type { NoticeRecord } from '../registry/NoticeRecord';
import { ALARMS_KEY, AlarmCard } from './AlarmCard';
import { PagedCards } from './PagedCards';

const PERIOD_MS = 30 * 24 * 3600 * 1000;

const _getNotices = (page: number, size: number) => {
  const endTime = Date.now();
  return getGlobleNotice(page, size, { startTime: endTime - PERIOD_MS, endTime });
};

const idOf = ({ data }: NoticeRecord) => `${data.id}`;

/** Lists the alarms of the user's own networks from the last 30 days. */
export default function DiagnosisInfoListAll() {
  const t = I18n.t;
  useHeader({ title: t('msgCenter.alarms') });
  const pages = usePages([ALARMS_KEY], {
    firstPage: Constant.isIntlVersion() ? 1 : 0,
    size: 100,
    read: _getNotices,
    idOf,
  });
  return (
    <PagedCards
      pages={pages}
      keyOf={idOf}
      failure={t('utils.commonAlarmQueryFail')}
      empty={<Empty icon="chenggong" title={t('msgCenter.noAlarms')} text={t('msgCenter.noAlarmsText')} />}
      renderCard={(alarm) => <AlarmCard alarm={alarm} />}
    />
  );
}
