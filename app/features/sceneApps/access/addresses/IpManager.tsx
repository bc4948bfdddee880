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
import { mayWrite } from '#/model/share/isShared';
import { useProgram } from '../../useProgram';
import { LimitSheet } from './LimitSheet';
import { type ManagedRange, type Pool, readManagedAddresses, usageOf } from './ranges';
import { useLimit } from './useLimit';

const words = (key: string) => I18n.t(`IpManager.${key}`);

const usageTextOf = (ranges: ManagedRange[]) => I18n.t('IpManageDetail.usage', usageOf(ranges));

/** Returns where a range's addresses come from, its first and last address, and how many are used. */
const noteOf = (range: ManagedRange) => {
  const { pool, type: kind, startIp, endIp } = range;
  const source = `${pool.desc} · ${words(kind === 'DHCP' ? 'typeDhcp' : 'typeStatic1')}`;
  return [source, `${startIp} - ${endIp}`, usageTextOf([range])].join('\n');
};

/**
 * Lists the ranges of IP addresses that the user manages. He can open a range, add one from an address pool, and cut
 * off from the Internet all clients that have no address bound to them.
 */
export default function IpManager({ network, fromNimbo }: SceneCardProps) {
  const t = I18n.t;
  const key = ipRangesKey(network, 'managed');
  const query = useProgram(network, key, {
    read: () => readManagedAddresses(network),
    isInUse: ({ ranges }) => ranges.length > 0,
  });
  const limit = useLimit(network, fromNimbo, key);
  const mayChange = mayWrite(network) !== false;

  const [isPoolListOpen, setPoolListOpen] = useState(false);
  /** Lets the user choose the pool for a new range. `pools` is undefined if they could not be read. */
  const openPoolList = (pools?: Pool[]) => {
    if (pools?.length) return setPoolListOpen(true);
    toast.showCenterTips(pools ? t('NetInfoDetail.noPool') : words('poolsNotRead'), 2000);
  };
  const addRange = (pool?: Pool) => {
    if (pool) navigate('IpManageAdd', { network, fromNimbo, pool });
    else toast.showCenterTips(words('noDhcpPool'), 2000);
  };
  const openRange = ({ pool, totalNum: _, ...range }: ManagedRange) =>
    navigate('IpManageDetail', { network, fromNimbo, range, pool });
  return (
    <Reading query={query} loading={<Skeleton />} failure={words('getIpSegListError')}>
      {({ ranges, pools, isLimitNet }) => (
        <>
          <Rows
            head={
              <>
                <Text role="heading" style={type.header}>
                  {`${words('title')} (${ranges.length})`}
                </Text>
                <Text style={type.text}>{usageTextOf(ranges)}</Text>
              </>
            }
          >
            {ranges.map((range) => (
              <Row
                key={range.id}
                title={range.remark}
                note={noteOf(range)}
                right={range.existConflict ? <StatusBadge tone="danger" text={words('hasConflict')} /> : undefined}
                onPress={() => openRange(range)}
              />
            ))}
            {mayChange ? (
              <Row
                icon="jia"
                iconColor={Colors.primary5}
                title={words('addIpSeg')}
                onPress={() => openPoolList(pools)}
              />
            ) : null}
          </Rows>
          <Rows note={t(`IpManageDetail.${isLimitNet === undefined ? 'limitUnknown' : 'limitNote'}`)}>
            <SwitchRow
              title={t('IpManageDetail.limit')}
              value={!!isLimitNet}
              loading={limit.isBusy}
              disabled={isLimitNet === undefined || !mayChange}
              onChange={limit.change}
            />
          </Rows>
          <LimitSheet network={network} {...limit.sheet} />
          <ListPickerModal
            isOpen={isPoolListOpen}
            modalTitle={t('NetInfoDetail.choosePool')}
            initItem={pools?.[0]?.name}
            dataList={pools?.map(({ name }) => name) ?? []}
            onCloseModal={(isConfirmed, choice) => {
              setPoolListOpen(false);
              if (isConfirmed) addRange(pools?.find(({ name }) => name === choice?.selectChannel));
            }}
          />
        </>
      )}
    </Reading>
  );
}
