import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Screen } from '#/components/screen/Screen';
import { Constant } from '#/core/constants/Constant';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { formatDateTime } from '#/core/helpers/format';
import { toast } from '#/core/helpers/toast';
import { navigateByName, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { isKumaSwitch } from '#/model/catalog/deviceKinds';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { clipboard } from '#/platform/clipboard';
import { callInTenant } from '#/services/cloud/tenants';
import { type Alarm, getAlarm } from '#/services/switch/cloud/care';

const PAGE_SIZE = 100;

/**
 * Reads all alarms of a switch from the cloud, page by page. Throws if a page can't be read. `sn`: the switch's serial
 * number.
 */
const readAlarms = async (network: NetworkRecord, sn: string) => {
  const alarms: Alarm[] = [];
  for (let page = 1; ; page++) {
    const reply = await callInTenant(network, () => getAlarm({ sn, page, perPage: PAGE_SIZE }));
    if (!reply.success || !reply.data) throw new Error(reply.msg || I18n.t('common.noData'));
    const { data, totalCount } = reply;
    alarms.push(...data);
    if (!data.length || alarms.length >= Number(totalCount)) return { alarms };
  }
};

/**
 * Lists the alarms of a switch, with what to do about them. The user can copy each one. A button opens the switch's
 * page, unless he comes from there.
 */
export default function DiagnosisInfoList({ route }: ScreenProps<'DiagnosisInfoList'>) {
  const t = I18n.t;
  const { network, item } = route.params;
  useHeader({ title: t('diagnoise.warnRecording'), subtitle: getDeviceName(item) });
  const query = useRead(['switchAlarms', item.serialNumber], () => readAlarms(network, item.serialNumber));
  const copy = async (text: string) => {
    await clipboard.setString(text);
    if ((await clipboard.getString()) === text) toast.showCenterTips(t('diagnoise.copySuccess'));
  };
  /** Opens the switch's page. Enterprise switches have another one in the international edition. */
  const openSwitch = () => {
    const isEnterprise = Constant.isIntlVersion() && isKumaSwitch(item.productType, item.softwareVersion);
    navigateByName(isEnterprise ? 'DevDetailInfoSwitchEn' : 'DevDetailInfo', route.params);
  };
  const comesFromSwitchPage = 'diagnosisInfo' in route.params;
  return (
    <Screen
      scroll={!query.data?.alarms.length}
      foot={
        comesFromSwitchPage ? undefined : (
          <Button type="primary" onPress={openSwitch}>
            {t('diagnoise.showSwitchDetail')}
          </Button>
        )
      }
    >
      <Reading
        query={query}
        isEmpty={({ alarms }) => !alarms.length}
        empty={<Empty title={t('msgCenter.noAlarms')} text={t('diagnoise.noneTip')} />}
      >
        {({ alarms }) => (
          <LongRows
            data={alarms}
            renderRow={({ warnLog, solution, createTime }) => {
              const text = [warnLog, solution].filter(Boolean).join('\n');
              // On the phone's clock, as on the page of the port.
              const time = createTime && formatDateTime(Number(createTime), 'yyyy-MM-dd hh:mm');
              return (
                <Row
                  title={`${warnLog ?? ''}`}
                  note={[solution, time].filter(Boolean).join('\n')}
                  control={
                    <Button size="small" onPress={() => void copy(text)}>
                      {t('common.copy')}
                    </Button>
                  }
                />
              );
            }}
          />
        )}
      </Reading>
    </Screen>
  );
}
