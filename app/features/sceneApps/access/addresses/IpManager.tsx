import { useState } from 'react';
import { Text } from 'react-native';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { ipRangesKey } from '#/model/readKeys';
import { useProgram } from '../../useProgram';
import { LimitSheet } from './LimitSheet';
import { type ManagedRange, type Pool, readManaged, usageOf } from './ranges';
import { useLimit } from './useLimit';

const words = (key: string) => I18n.t(`IpManager.${key}`);

const usage = (ranges: ManagedRange[]) => I18n.t('IpManageDetail.usage', usageOf(ranges));

const noteOf = (range: ManagedRange) => {
  const { pool, type: kind, startIp, endIp } = range;
  const source = `${pool.desc} · ${words(kind === 'DHCP' ? 'typeDhcp' : 'typeStatic1')}`;
  return [source, `${startIp} - ${endIp}`, usage([range])].join('\n');
};

export default function IpManager({ network, fromNimbo }: SceneCardProps) {
  const t = I18n.t;
  const key = ipRangesKey(network, 'managed');
  const read = useProgram(
    network,
    key,
    () => readManaged(network),
    ({ ranges }) => ranges.length > 0,
  );
  const limit = useLimit(network, fromNimbo, key);

  const [isChoosing, setChoosing] = useState(false);
  const add = (pools?: Pool[]) => {
    if (pools?.length) return setChoosing(true);
    toast.showCenterTips(pools ? t('NetInfoDetail.noPool') : words('poolsNotRead'), 2000);
  };
  const choose = (pool?: Pool) => {
    if (pool) navigate('IpManageAdd', { network, fromNimbo, pool });
    else toast.showCenterTips(words('noDhcpPool'), 2000);
  };
  const open = ({ pool, totalNum: _, ...range }: ManagedRange) =>
    navigate('IpManageDetail', { network, fromNimbo, range, pool });
  return (
    <Reading query={read} loading={<Skeleton />} failure={words('getIpSegListError')}>
      {({ ranges, pools, isLimitNet }) => (
        <>
          <Rows
            head={
              <>
                <Text role="heading" style={type.header}>
                  {`${words('title')} (${ranges.length})`}
                </Text>
                <Text style={type.text}>{usage(ranges)}</Text>
              </>
            }
          >
            {ranges.map((range) => (
              <Row
                key={range.id}
                title={range.remark}
                note={noteOf(range)}
                right={range.existConflict ? <StatusBadge tone="danger" text={words('hasConflict')} /> : undefined}
                onPress={() => open(range)}
              />
            ))}
            <Row icon="jia" iconColor={Colors.primary5} title={words('addIpSeg')} onPress={() => add(pools)} />
          </Rows>
          <Rows note={t(`IpManageDetail.${isLimitNet === undefined ? 'limitUnknown' : 'limitNote'}`)}>
            <SwitchRow
              title={t('IpManageDetail.limit')}
              value={!!isLimitNet}
              loading={limit.isBusy}
              disabled={isLimitNet === undefined}
              onChange={limit.change}
            />
          </Rows>
          <LimitSheet network={network} {...limit.sheet} />
          <ListPickerModal
            isOpen={isChoosing}
            modalTitle={t('NetInfoDetail.choosePool')}
            initItem={pools?.[0]?.name}
            dataList={pools?.map(({ name }) => name) ?? []}
            onCloseModal={(isConfirmed, choice) => {
              setChoosing(false);
              if (isConfirmed) choose(pools?.find(({ name }) => name === choice?.selectChannel));
            }}
          />
        </>
      )}
    </Reading>
  );
}
