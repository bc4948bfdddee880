import { useState } from 'react';
import { View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Tabs } from '#/components/screen/Tabs';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { SwitchSlot } from '#/services/switch/SwitchPort';
import { type PortListProps, PortTable } from './PortTable';

type Props = PortListProps & { portList?: Pick<SwitchSlot, 'slot' | 'status'>[] };

const ALL = 'all';

/**
 * Lists the ports of a switch with several boards. Tabs show all ports, or those of one board. The ports of a board
 * that isn't online have no page to open.
 */
export function DevDetailSlotPortList({ portList: boards = [], ...listProps }: Props) {
  const t = I18n.t;
  const [tab, setTab] = useState(ALL);
  const rows = tab === ALL ? listProps.portListArr : listProps.portListArr.filter(({ slot }) => `${slot}` === tab);
  const onlineSlots = new Set(boards.filter(({ status }) => status === 'ON').map(({ slot }) => `${slot}`));
  const tabs = [
    { value: ALL, label: t('devDetail.allPostList') },
    ...boards.map(({ slot }) => ({ value: `${slot}`, label: t('switch.slotIs', { slot }) })),
  ];
  return (
    <View style={{ gap: space.s }}>
      <Tabs tabs={tabs} value={tab} onChange={setTab} />
      {rows.length ? (
        <PortTable
          {...listProps}
          isShown={tab === ALL ? undefined : ({ slot }) => `${slot}` === tab}
          hasDetails={({ slot }) => onlineSlots.has(`${slot}`)}
        />
      ) : (
        <Card>
          <Empty icon="ethernet" title={t('devDetail.noPortListTips')} />
        </Card>
      )}
    </View>
  );
}
