import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SignedIn } from '#/components/screen/SignedIn';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { navigate, type ScreenProps } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { appGet, withLoginKey } from '#/services/cloud/appPlatform';
import { demandList } from '#/services/cloud/cloudCall';
import { getIntegralNums } from '#/services/cloud/homeContent';

type PointsEntry = { title: string; createTime: number; score: number };

const readPoints = async (userFlag: string): Promise<PointsEntry[]> => {
  void getIntegralNums();
  return demandList(
    (await ensureSuccess(appGet<{ data: PointsEntry[] }>(withLoginKey(Urls.nimbo4Path.getIntegralList(userFlag)))))
      .data,
  );
};

/** Lists how the user has earned and spent his bonus points, and leads to the coupons and the present offers. */
function Points() {
  const t = I18n.t;
  const { userFlag = '', timeZone } = useSelector(({ app }: StoreState) => app.nimboAuth) ?? {};
  const points = useSelector(({ app }: StoreState) => app.personIntegral ?? 0);
  const query = useRead(['points', userFlag], () => readPoints(userFlag));
  return (
    <Screen refreshing={query.isRefetching} onRefresh={() => void query.refetch()}>
      <Reading
        query={query}
        isEmpty={(list) => !list.length}
        empty={<Empty icon="wallet" title={t('marketing.noPoints')} text={t('marketing.noPointsNote')} />}
      >
        {(list) => (
          <Rows title={t('marketing.sum', { points })}>
            {list.map(({ title, createTime, score }) => (
              <Row
                key={`${createTime} ${title}`}
                title={title}
                note={formatTimezoneTime(createTime, timeZone ?? '', 'String')}
                value={score > 0 ? `+${score}` : score}
              />
            ))}
          </Rows>
        )}
      </Reading>
      <Rows>
        <Row title={t('marketing.couponCenter')} icon="youhuiquan" onPress={() => navigate('ActivityForGetApTictet')} />
        <Row title={t('marketing.activityDetails')} icon="bullhorn" onPress={() => navigate('ActivityForGetAp')} />
      </Rows>
    </Screen>
  );
}

/** Shows how the user has earned and spent his points. */
export default function IntegralDetail({ route }: ScreenProps<'IntegralDetail'>) {
  const t = I18n.t;
  const help = { icon: 'yiwen', label: t('account.dorbiNote'), onPress: () => route.params?.onPressScan?.('scan') };
  useHeader({ title: t('account.myDorbi'), right: !Constant.isIntlVersion() && help });
  return <SignedIn>{() => <Points />}</SignedIn>;
}
